/*
 * Tries the gallery in two ways. The first tests open it in a scene without a screen, turn to a
 * page by its tab, act by mouse and keys, and read the result from the texts and controls that are
 * active. The last ones start the built program through the shell and judge it by its exit status
 * and the picture it writes. Input put into the script takes effect when Play runs it.
 */
#include <algorithm>
#include <cstdlib>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sys/wait.h>

#include "Environment.h"
#include "TemporaryFolder.h"
#include "core/Files.h"
#include "engine-gallery/Gallery.h"
#include "engine-gallery/Pages.h"
#include "engine/audio/AudioSource.h"
#include "engine/draw/Camera.h"
#include "engine/draw/TileMap.h"
#include "engine/ui/Button.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/InterfaceTest.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/ToggleGroup.h"

namespace zandrel {
namespace {

/// A player without a screen, who finds things by what is written on them.
struct GalleryTest : InterfaceTest {
    GalleryTest() {
        OpenGallery(scene);
        Frames(1);
    }

    void OpenPage(const Template& page) {
        ClickOn<Toggle>(page.name);
        Frames(2);
    }

    // Finds active objects alone, in the order of the scene's roots, which is what front() and
    // back() in the tests rely on.
    template <class T>
    std::vector<T*> All() const {
        std::vector<T*> all;
        for (const auto& object : scene.Roots())
            object->ForEachBelow<T>(SceneObject::Finding::ACTIVE, [&all](T& found) { all.push_back(&found); });
        return all;
    }
    /// The first control with this text on it.
    template <class T>
    T& Named(std::string_view text) const {
        for (T* control : All<T>()) {
            const auto texts = control->object.template FindAllBelow<Text>();
            if (std::any_of(texts.begin(), texts.end(), [&](const Text* on) { return on->GetText() == text; })) {
                return *control;
            }
        }
        throw std::out_of_range("Nothing says " + std::string(text));
    }
    template <class T>
    void ClickOn(std::string_view text) {
        Click(Named<T>(text).object);
    }
    bool IsSaid(std::string_view text) const {
        const auto texts = All<Text>();
        return std::any_of(texts.begin(), texts.end(), [&](const Text* on) { return on->GetText() == text; });
    }
};

TEST_F(GalleryTest, TabsAndKeysTurnThePages) {
    for (const Template* page : Pages()) {
        OpenPage(*page);
        EXPECT_TRUE(Named<Toggle>(page->name).IsOn());
        EXPECT_TRUE(scene.Find(page->name));
        // An unanswered dialog would hold back the click on the next tab.
        if (page == &DIALOG_PAGE) ClickOn<Button>("Not now");
    }
    Press({Key::F2});
    EXPECT_TRUE(Named<Toggle>(TILES_PAGE.name).IsOn());
    EXPECT_TRUE(scene.Find(TILES_PAGE.name));
    EXPECT_FALSE(scene.Find(CAMERAS_PAGE.name));
    EXPECT_EQ(logger.Text(), "");
}

TEST_F(GalleryTest, ControlsAnswerToTheMouse) {
    OpenPage(CONTROLS_PAGE);
    ClickOn<Button>("Play");
    ClickOn<Button>("Play");
    EXPECT_TRUE(IsSaid("Clicked 2 times"));

    ClickOn<Toggle>("Vibration");
    EXPECT_TRUE(Named<Toggle>("Vibration").IsOn());
    // These two belong together: choosing one switches the other off, unlike Vibration, which
    // stands by itself.
    ClickOn<Toggle>("In fours");
    EXPECT_TRUE(Named<Toggle>("In fours").IsOn());
    EXPECT_FALSE(Named<Toggle>("Alone").IsOn());

    const Slider& volume = *All<Slider>().front();
    // Letting go at 95 % of the slider's width is already enough for the full volume.
    script.Drag(PlaceOf(*volume.handle), PlaceOf(volume.object, {0.95F, 0.5F}));
    Play();
    EXPECT_TRUE(IsSaid("Volume 100 %"));

    Click(All<Dropdown>().front()->object);
    ClickOn<Button>("Français");
    EXPECT_TRUE(IsSaid("Chosen: Français"));
}

TEST_F(GalleryTest, AListFollowsTheFingerAndTheWheel) {
    OpenPage(CONTROLS_PAGE);
    const ScrollView& list = *All<ScrollView>().front();
    // 1 is the top of the list; the value falls as the list moves on, by the finger first and then
    // by the wheel.
    EXPECT_FLOAT_EQ(list.Position().y, 1);
    script.Drag(PlaceOf(list.object), PlaceOf(list.object, {0.5F, 0.9F}));
    Play();
    const float dragged = list.Position().y;
    EXPECT_LT(dragged, 1);
    script.MoveMouse(PlaceOf(list.object)).Scroll({0, -3});
    Play();
    EXPECT_LT(list.Position().y, dragged);
}

TEST_F(GalleryTest, APlayerCanFillInTheFormByKeysAlone) {
    OpenPage(CONTROLS_PAGE);
    TextField& name = *All<TextField>().front();
    // The limit of 50 ends the search when the field can't be reached by Tab; the checks below
    // then fail instead of the test hanging.
    for (int steps = 0; interface.Focus() != &name && steps < 50; ++steps)
        Press({Key::TAB});
    Type("Mira the second");
    // The 15 letters typed are cut to 13, and Backspace leaves the 12 that the greeting repeats.
    EXPECT_EQ(name.GetText(), "Mira the seco") << "a name has at most 13 letters";
    Press({Key::BACKSPACE});
    Press({Key::RETURN});
    EXPECT_TRUE(IsSaid("Hello, Mira the sec!"));
}

TEST_F(GalleryTest, ADialogKeepsTheListFromBeingUsedUntilItIsAnswered) {
    OpenPage(DIALOG_PAGE);
    const ScrollView& list = *All<ScrollView>().front();
    // The wheel turns over the list itself, near a corner, and the list still has to stay at its
    // top.
    script.MoveMouse(PlaceOf(list.object, {0.1F, 0.1F})).Scroll({0, -3});
    Play();
    EXPECT_FLOAT_EQ(list.Position().y, 1);

    ASSERT_TRUE(scene.Find("Dialog")->IsActive());
    Frames(20);
    // The last button found is the dialog's answer, the first one stands in the list behind it.
    Click(All<Button>().back()->object);
    EXPECT_FALSE(All<Button>().front()->interactable) << "the first player is invited";
    // The pointer still rests where the answer was, which is over the list, so the wheel needs no
    // move before it.
    script.Scroll({0, -3});
    Play();
    EXPECT_LT(list.Position().y, 1);
}

TEST_F(GalleryTest, AClickDigsAPondWhoseShoreReachesTheCellsAround) {
    OpenPage(TILES_PAGE);
    const TileMap& ground = scene.Find(TILES_PAGE.name)->FindChild("Ground")->Get<TileMap>();
    // The sprite watched is at {0, -1}, one cell right and one up from the click: a neighbour by
    // the corner only. A second click on the same cell fills the pond again and must bring the
    // very same sprite back.
    const Cell cell{-1, -2};
    const SpritePtr before = ground.SpriteAt({0, -1});
    script.Click(scene.MainCamera()->WorldToScreen(ground.CentreOf(cell)));
    Play();
    EXPECT_NE(ground.SpriteAt({0, -1}), before);
    script.Click(scene.MainCamera()->WorldToScreen(ground.CentreOf(cell)));
    Play();
    EXPECT_EQ(ground.SpriteAt({0, -1}), before);
}

TEST_F(GalleryTest, MusicFadesOut) {
    OpenPage(MOTION_PAGE);
    ClickOn<Button>("Music");
    EXPECT_TRUE(IsSaid("music/waiting-area"));
    ClickOn<Button>("Fade out");
    // After 20 frames the music must be quieter but may still play; the silence is due after 80.
    Frames(20);
    EXPECT_LT(All<AudioSource>().front()->Volume(), 0.9F);
    Frames(60);
    EXPECT_TRUE(IsSaid("Silence"));
}

// The program itself

/// Leaks are not looked for: when the program ends, those of the graphics driver no longer bear its name.
int RunGallery(const std::string& arguments) {
    const std::string program = "ASAN_OPTIONS=detect_leaks=0 " BUILD_FOLDER "/bin/engine-gallery ";
    return WEXITSTATUS(std::system((program + arguments + " >/dev/null 2>&1").c_str()));
}

// Each call writes over the same file, so the picture is read into memory before the next run.
std::string Draw(const TemporaryFolder& folder, std::size_t page) {
    const std::filesystem::path file = folder / "page.png";
    EXPECT_EQ(RunGallery("--page " + std::to_string(page) + " --png " + file.string()), 0);
    return ReadFile(file);
}

TEST(GalleryProgramTest, EveryPageHasTheSamePictureOnEveryRun) {
    const TemporaryFolder folder;
    // The program inherits this variable and must draw to a file all the same.
    const Environment desktop("SDL_VIDEODRIVER", "wayland");  // of somebody who prefers it for windows
    for (std::size_t page = 1; page <= Pages().size(); ++page) {
        const std::string picture = Draw(folder, page);
        EXPECT_GT(picture.size(), 10000U);
        // Compared inside EXPECT_TRUE, so that a difference doesn't print two whole pictures.
        EXPECT_TRUE(picture == Draw(folder, page)) << "page " << page;
    }
}

TEST(GalleryProgramTest, MisuseAndFailureAreToldApart) {
    EXPECT_EQ(RunGallery("--help"), 0);
    // Misuse ends with 2. "1x" is among it because a number with something behind it must not pass
    // as page 1.
    for (const char* misuse : {"--page 0", "--page 99", "--page 1x", "--page", "--pages 1", "1"})
        EXPECT_EQ(RunGallery(misuse), 2) << misuse;
    // The arguments are right, but nothing can be created below /dev/null, which is no folder:
    // that is a failure and ends with 1.
    EXPECT_EQ(RunGallery("--png /dev/null/page.png"), 1);
}

}  // namespace
}  // namespace zandrel
