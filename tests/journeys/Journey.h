#pragma once

#include <array>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <utility>

#include "Phrasebook.h"
#include "client/TestClient.h"
#include "client/hud/CornerSheet.h"
#include "engine/OffScreenTest.h"
#include "engine/draw/PngFile.h"

namespace zandrel {

class InputScript;
class Renderer;
class Text;
class Window;

/// Somebody plays the game, and only through its screen: finds things by what is written on them, clicks, taps, drags
/// and holds keys. Pictures of the stations go to `build/journeys/`, to be looked at.
class Journey : public OffScreenTest {
protected:
    Journey();
    ~Journey() override;

    /// Does something at the screen of somebody else.
    template <class Deeds>
    void As(TestClient& other, Deeds deeds) {
        TestClient& before = *played;
        SitDownAt(other);
        deeds();
        SitDownAt(before);
    }

    /// For a phone: 844 × 390. Its camera covers so much at the left and at the right, whichever way it is held.
    void SetScreen(int width, int height, int notch = 0);

    /// One of the buttons in the upper corner of a match, with what it offers.
    template <class Panel>
    void OpenSheet() {
        const Panel* panel = FindPart<Panel>();
        ASSERT_TRUE(panel);
        const auto* sheet = panel->object.template FindBelow<CornerSheet>(SceneObject::Finding::ACTIVE);
        ASSERT_TRUE(sheet);
        ClickAt(PlaceOf(sheet->object));
        Run(0.3);
    }
    /// The same with a finger.
    template <class Panel>
    void TouchSheet() {
        const Panel* panel = FindPart<Panel>();
        ASSERT_TRUE(panel);
        Touch(PlaceOf(panel->object.template FindBelow<CornerSheet>(SceneObject::Finding::ACTIVE)->object));
    }
    /// For what has no words. None when it is not shown.
    template <class Part>
    const Part* FindPart() const {
        for (const auto& root : played->scene.Roots()) {
            if (const Part* part = root->template FindBelow<Part>(SceneObject::Finding::ACTIVE)) return part;
        }
        return nullptr;
    }

    // Each fails the test when the screen does not show the words.

    void Click(std::string_view words);
    void Tap(std::string_view words);
    /// On the first button of the row in which they stand.
    void ClickBeside(std::string_view words);
    /// On a button that has no words, by the name of its picture.
    void ClickPicture(std::string_view picture) { ClickAt(PlaceOfPicture(picture)); }
    Vector2 PlaceOfPicture(std::string_view picture) const;
    /// Waits until they are there.
    void Await(std::string_view words, double longest = 60);
    bool Sees(std::string_view words) const { return Find(words) != nullptr; }

    /// Into the field that has this name above it, in place of what is there.
    void Write(std::string_view fieldName, std::string_view text);
    /// Draws the slider that asks for it to a grown-up's age.
    void SayHowOld();
    /// For whoever is not asked in the journey: 30 years.
    static void KnowAge(TestClient& player);
    /// Into whatever has the focus.
    void Type(std::string_view text);
    void Press(Key key);
    void Hold(Key key, double seconds);
    void PointAt(Vector2 screen);
    void ClickAt(Vector2 screen, MouseButton button = MouseButton::LEFT);
    /// A finger goes down, draws to the other place and rests there.
    void TouchAndDraw(Vector2 from, Vector2 to, int finger = 0);
    void LiftFinger(Vector2 from, int finger = 0);
    /// Briefly, after which the game knows that fingers play.
    void Touch(Vector2 place);
    void Run(double seconds);

    /// In the middle of something, as pixels of the screen.
    static Vector2 PlaceOf(const SceneObject& object);

    /// Letters smaller than so many pixels are a fault.
    void TakePicture(const std::string& name, float smallestText = 7.5F);
    /// Checks that everything is large enough to be read and touched, and that nothing is in its way.
    void TakePictureByTouch(const std::string& name);
    /// On the narrowest phone, on one with a camera in its glass, and on a tablet.
    template <typename Everybody, typename Deeds>
    void OnEachGlass(Everybody& everybody, Deeds deeds) {
        constexpr double UNTIL_ARRANGED = 0.5;
        constexpr int NOTCH = 47;
        for (const auto& [width, height, notch] : {std::array{667, 375, 0}, {844, 390, NOTCH}, {1024, 768, 0}}) {
            SetScreen(width, height, notch);
            everybody.Run(UNTIL_ARRANGED);
            deeds();
        }
    }
    template <typename Everybody>
    void TakePicturesByTouch(const std::string& name, Everybody& everybody) {
        OnEachGlass(everybody, [&] { TakePictureByTouch(name); });
    }
    /// What happens around a place of the screen, as so many pictures side by side.
    void TakeStrip(const std::string& name, Vector2 middle, Vector2 size, int numPictures, double secondsBetween);
    /// On a phone, too. Time passes meanwhile for everybody who takes part, such as `Friends`.
    template <typename Everybody>
    void TakeBothPictures(const std::string& name, Everybody& everybody, const std::string& endingOnPhone = "") {
        constexpr double UNTIL_ARRANGED = 0.3;
        TakePicture(name);
        SetScreen(844, 390);
        everybody.Run(UNTIL_ARRANGED);
        TakePicture(name + endingOnPhone);
        SetScreen(1280, 720);
        everybody.Run(UNTIL_ARRANGED);
    }
    /// On a phone, on an old square screen and on a very wide one, too.
    void TakePictureInEachShape(const std::string& name);

    TestClient client{TestClient::Art::LOADED};
    /// At whose screen everything is done.
    TestClient* played = &client;

private:
    std::string NameOfPicture(const std::string& station) const;
    /// Of the next frame, kept in that file. Ends with the file's pixels.
    PicturePixels Draw(const std::filesystem::path& file);
    void SitDownAt(TestClient& player);
    const Text* Find(std::string_view words) const;
    /// With the mouse, the fingers and the keys of whoever plays.
    void Play(const std::function<void(InputScript&)>& write);

    Phrasebook phrasebook;
    std::unique_ptr<Window> window;
    Renderer* renderer = nullptr;  // of the window
};

}  // namespace zandrel
