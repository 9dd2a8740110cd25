/*
 * Plays a client the way a person would: it finds words or pictures on the screen, works out where
 * they are and sends mouse, key and finger events frame by frame. Searching, clicking and typing
 * go to the player who was last sat down at, while Run, the touches and the pictures belong to the
 * first client. Frames are drawn in Draw alone, which hands the scene its renderer and takes it
 * away again. The checks of texts and controls are made together with the pictures.
 */
#include "Journey.h"

#include <cstdlib>
#include <enet/enet.h>
#include <filesystem>

#include "ControlCheck.h"
#include "Phrasebook.h"
#include "TextCheck.h"
#include "client/account/AgeSliderUI.h"
#include "client/app/LumoLocalization.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/map/ArenaPicture.h"
#include "client/map/MinimapManager.h"
#include "client/ui/DialogManager.h"
#include "core/Files.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/draw/Window.h"
#include "engine/input/InputScript.h"
#include "engine/scene/RectTransform.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "system/Settings.h"

namespace zandrel {

namespace {

constexpr double FRAME = 1.0 / 60;
const std::filesystem::path PICTURES = SOURCE_FOLDER "/build/journeys";

/// What the texts are read in; English when nothing is wished.
std::string WishedLanguage() {
    const char* wish = std::getenv("JOURNEY_LANGUAGE");
    return wish ? wish : "English";
}

}  // namespace

// Nobody touches a screen before it is there.
Journey::Journey() : phrasebook(WishedLanguage()) {
    client.hub->playerPrefsManager->SetPrefString(PlayerPrefKey::LANGUAGE, phrasebook.Language());
    SitDownAt(client);
    client.Frames(2, FRAME);
}

// Stands here, where Window is a complete type, as deleting it through its pointer needs.
Journey::~Journey() = default;

// Each client has texts of its own, so changing seats also brings the wished language to the next
// one. It is set only where it differs.
void Journey::SitDownAt(TestClient& player) {
    played = &player;
    auto& texts = player.scene.System<LumoLocalization>();
    if (texts.CurrentLanguage() != phrasebook.Language()) texts.SetCurrentLanguage(phrasebook.Language());
}

void Journey::SetScreen(int width, int height, int notch) {
    client.scene.screen.Resize(width, height);
    // The notch counts on both sides, so the free width shrinks by twice its value: 844 with a
    // notch of 40 leaves 764.
    client.scene.screen.covered = {.left = notch, .right = notch};
}

void Journey::Run(double seconds) {
    client.Run(seconds, FRAME);
}

// The script is written down as a whole first and then played one step per frame, so that a press
// and its release don't fall into the same frame. Two more frames let the client answer before the
// caller looks. Only the current player's client moves meanwhile.
void Journey::Play(const std::function<void(InputScript&)>& write) {
    InputScript script(played->scene.input);
    write(script);
    while (!script.IsDone()) {
        script.Step();
        played->Frames(1, FRAME);
    }
    played->Frames(2, FRAME);
}

// Gives the first text that says the words and can be seen. If none can be seen, it gives the last
// hidden one met, so that the caller may still get at it, and null if nobody says them.
const Text* Journey::Find(std::string_view words) const {
    const Text* found = nullptr;
    const Text* hidden = nullptr;  // there, but to be reached by scrolling at best
    const auto search = [&](const SceneObject& place) {
        place.ForEachBelow<Text>(SceneObject::Finding::ACTIVE, [&](Text& text) {
            // Once something visible is found, later texts change nothing, so the dialog searched
            // first wins over the same words behind it.
            if (found || !phrasebook.IsSaid(text.GetText(), words)) return;
            (IsSeen(text) ? found : hidden) = &text;
        });
    };
    search(played->hub->dialogManager->object);  // lies over all the rest
    for (const auto& root : played->scene.Roots())
        search(*root);
    return found ? found : hidden;
}

// The middle of the object's rectangle, taken to the world and from there to the screen. The
// object needs a rectangle and a canvas above it, as neither is asked for.
Vector2 Journey::PlaceOf(const SceneObject& object) {
    const Canvas& canvas = *object.FindInParents<Canvas>();
    return canvas.WorldToScreen(object.transform.ToWorld(object.FindRect()->Area().Centre()));
}

void Journey::Click(std::string_view words) {
    const Text* text = Find(words);
    ASSERT_TRUE(text) << "Nothing on the screen says \"" << words << "\"";
    ClickAt(PlaceOf(text->object));
}

void Journey::Tap(std::string_view words) {
    const Text* text = Find(words);
    ASSERT_TRUE(text) << "Nothing on the screen says \"" << words << "\"";
    Play([&](InputScript& script) { script.Tap(PlaceOf(text->object)); });
}

void Journey::ClickBeside(std::string_view words) {
    const Text* text = Find(words);
    ASSERT_TRUE(text) << "Nothing on the screen says \"" << words << "\"";
    // Looks below the parent of the words, so the button has to share that parent or lie deeper
    // under it. The first active one is taken.
    const auto* button = text->object.Parent()->FindBelow<Button>(SceneObject::Finding::ACTIVE);
    ASSERT_TRUE(button) << words;
    ClickAt(PlaceOf(button->object));
}

Vector2 Journey::PlaceOfPicture(std::string_view picture) const {
    const SpritePtr wanted = played->scene.sprites.Find(picture);
    const Image* found = nullptr;
    for (const auto& root : played->scene.Roots()) {
        root->ForEachBelow<Image>(SceneObject::Finding::ACTIVE, [&](const Image& image) {
            if (!found && image.sprite == wanted) found = &image;
        });
    }
    EXPECT_TRUE(wanted && found) << picture;
    // A failure is reported but doesn't end the test, so the caller gets the corner at zero
    // instead of a null pointer.
    return found ? PlaceOf(found->object) : Vector2{};
}

void Journey::Await(std::string_view words, double longest) {
    ASSERT_TRUE(client.RunUntil([&] { return Sees(words); }, longest)) << "Nothing says \"" << words << "\" in time";
}

void Journey::Write(std::string_view fieldName, std::string_view text) {
    const Text* name = Find(fieldName);
    ASSERT_TRUE(name) << "No field is called \"" << fieldName << "\"";
    auto* field = name->object.Parent()->FindBelow<TextField>(SceneObject::Finding::ACTIVE);
    ASSERT_TRUE(field) << fieldName;
    Play([&](InputScript& script) {
        // Everything in the field is marked before typing, so the new text replaces the old one
        // instead of following it.
        script.Click(PlaceOf(field->object)).Press({Key::LEFT_CONTROL, Key::A}).Type(text);
    });
}

void Journey::KnowAge(TestClient& player) {
    player.services.settings.SetInt(AgeSliderUI::KeyOfAge(*player.hub), 30);
}

void Journey::SayHowOld() {
    const auto* slider = played->hub->dialogManager->object.FindBelow<Slider>(SceneObject::Finding::ACTIVE);
    ASSERT_TRUE(slider);
    // A click on the middle of the slider chooses the value there; which one it is doesn't matter
    // to the callers.
    ClickAt(PlaceOf(slider->object));
    played->Run(0.1, FRAME);
}

void Journey::Type(std::string_view text) {
    Play([&](InputScript& script) { script.Type(text); });
}

void Journey::Press(Key key) {
    Play([&](InputScript& script) { script.Press(key); });
}

void Journey::Hold(Key key, double seconds) {
    client.scene.input.Add({.kind = InputEvent::Kind::KEY_DOWN, .key = key});
    Run(seconds);
    client.scene.input.Add({.kind = InputEvent::Kind::KEY_UP, .key = key});
    // One more frame, so that the release is taken in before the caller goes on.
    Run(FRAME);
}

void Journey::PointAt(Vector2 screen) {
    Play([&](InputScript& script) { script.MoveMouse(screen); });
}

void Journey::ClickAt(Vector2 screen, MouseButton button) {
    Play([&](InputScript& script) { script.Click(screen, button); });
}

// Puts a finger down and moves it in ten equal steps, one per frame: from 100 to 200 it passes
// 110, 120 and so on, and the last step lands exactly on the goal. The finger stays down until
// LiftFinger is called with the same number.
void Journey::TouchAndDraw(Vector2 from, Vector2 to, int finger) {
    constexpr int STEPS = 10;
    Input& input = client.scene.input;
    input.Add({.kind = InputEvent::Kind::FINGER_DOWN, .position = from, .finger = finger});
    for (int step = 1; step <= STEPS; ++step) {
        Run(FRAME);
        const float share = static_cast<float>(step) / STEPS;
        input.Add({.kind = InputEvent::Kind::FINGER_MOVE, .position = from + (to - from) * share, .finger = finger});
    }
    Run(FRAME);
}

void Journey::LiftFinger(Vector2 from, int finger) {
    client.scene.input.Add({.kind = InputEvent::Kind::FINGER_UP, .position = from, .finger = finger});
    Run(FRAME);
}

void Journey::Touch(Vector2 place) {
    // From and to are the same, so the finger rests for 11 frames, about 0.18 seconds, before it
    // is lifted.
    TouchAndDraw(place, place);
    LiftFinger(place);
    Run(0.3);
}

void Journey::TakePictureInEachShape(const std::string& name) {
    constexpr std::pair<int, int> SHAPES[] = {{844, 390}, {1024, 768}, {1680, 720}, {1280, 720}};
    // The last shape stays set when the method returns.
    for (const auto& [width, height] : SHAPES) {
        SetScreen(width, height);
        Run(0.3);
        TakePicture(name);
    }
}

PicturePixels Journey::Draw(const std::filesystem::path& file) {
    constexpr int LARGEST_WIDTH = 1680;
    constexpr int LARGEST_HEIGHT = 1024;
    // On a busy machine it takes seconds, in which nobody plays: the line to a server must not count them as silence.
    const enet_uint32 time = enet_time_get();
    Screen& screen = client.scene.screen;
    std::filesystem::create_directories(file.parent_path());
    if (!window) {
        const int width = screen.width;
        const int height = screen.height;
        // The window is made while the screen is at its largest and is kept for later pictures;
        // 1680 by 1024 holds each of the shapes above. The screen then gets its own size back.
        screen.Resize(LARGEST_WIDTH, LARGEST_HEIGHT);
        window = std::make_unique<Window>(client.scene, "Journey", Window::Place::OFF_SCREEN);
        screen.Resize(width, height);
        // Kept aside, because the scene loses its renderer at the end of each picture and needs it
        // again for the next.
        renderer = client.scene.renderer;
    }
    client.scene.renderer = renderer;
    const auto passFrame = [this, time](double seconds) {
        enet_time_set(time);
        client.Frames(1, seconds);
    };
    passFrame(FRAME);
    while (!client.hub->minimapManager->arenaPicture.IsWhole())
        passFrame(0);
    window->SavePng(file);
    window->Present();  // forgets textures that are gone, whose place others may take
    enet_time_set(time);
    client.scene.renderer = nullptr;  // drawing each frame would cost more than playing
    return ReadPicture(ReadFile(file));
}

// Pictures in other shapes and languages don't overwrite each other: "home" becomes home-844x390
// in English and home-German-844x390 if the language is called German.
std::string Journey::NameOfPicture(const std::string& station) const {
    const Screen& screen = client.scene.screen;
    const std::string language = phrasebook.Language() == "English" ? "" : "-" + phrasebook.Language();
    return station + language + "-" + std::to_string(screen.width) + "x" + std::to_string(screen.height);
}

void Journey::TakePicture(const std::string& name, float smallestText) {
    const std::string picture = NameOfPicture(name);
    // Drawn before the checks, since faint texts are judged by the pixels that came out. Both
    // checks answer with a list of faults, and an empty one is a pass.
    const PicturePixels pixels = Draw(PICTURES / (picture + ".png"));
    EXPECT_EQ(FindTextFaults(client.scene, smallestText), "") << picture;
    EXPECT_EQ(FindFaintTexts(client.scene, pixels), "") << picture;
}

void Journey::TakePictureByTouch(const std::string& name) {
    constexpr float SMALLEST_TEXT = 11.9F;  // 12, rounded
    TakePicture(name, SMALLEST_TEXT);
    EXPECT_EQ(FindControlFaults(client.scene), "") << NameOfPicture(name);
}

// Joins cuttings of several moments into one wide picture. The cutting has to lie wholly on the
// screen, as its rows are copied without looking at the edges.
void Journey::TakeStrip(const std::string& name, Vector2 middle, Vector2 size, int numPictures, double secondsBetween) {
    const std::filesystem::path file = PICTURES / (name + ".png");
    const int width = static_cast<int>(size.x);
    const int height = static_cast<int>(size.y);
    const int left = static_cast<int>(middle.x - size.x / 2);
    // Places on the screen count from below, rows of a picture from above. At a height of 720, a
    // middle at 360 and a cutting 240 high, the first row is 720 - 480 = 240.
    const int top = client.scene.screen.height - static_cast<int>(middle.y + size.y / 2);
    std::vector<Pigment> strip(static_cast<std::size_t>(width * numPictures * height));
    for (int number = 0; number < numPictures; ++number) {
        // Each single picture goes into the file that the finished strip replaces at the end.
        const PicturePixels seen = Draw(file);
        for (int row = 0; row < height; ++row) {
            const auto from = seen.pixels.begin() + (top + row) * seen.width + left;
            // One row of the strip holds that row of each cutting in turn. With 8 cuttings 200
            // wide, row 1 of number 2 starts at (1 * 8 + 2) * 200 = 2000, which is 400 pixels into
            // the second row.
            std::copy_n(from, width, strip.begin() + (row * numPictures + number) * width);
        }
        // Draw has already passed one frame, which is taken off here: of 0.05 seconds, about 0.033
        // are left to run.
        Run(secondsBetween - FRAME);
    }
    WritePng(file, width * numPictures, height, strip);
}

}  // namespace zandrel
