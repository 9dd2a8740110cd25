/*
 * Draws a screen full of controls, scripts and list rows into an off-screen window twice and
 * expects the same pixels both times. Draw builds a new scene on each call, saves the window as a
 * PNG and reads it back, so the comparison covers everything from layout to file. No stored
 * picture is needed, and a deliberate change of looks does not break the test.
 */
#include <gtest/gtest.h>

#include "TemporaryFolder.h"
#include "core/Files.h"
#include "engine/OffScreenTest.h"
#include "engine/TestScene.h"
#include "engine/draw/Camera.h"
#include "engine/draw/PngFile.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/draw/Window.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Image.h"
#include "engine/ui/Interface.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Toggle.h"

namespace zandrel {
namespace {

using InterfacePictureTest = OffScreenTest;

void AddControls(SceneObject& parent) {
    SceneObject& column = AddColumn(parent).object;
    AddTitle(column, "Controls");
    AddButton(column, "Play", style::MAIN_BUTTON);
    AddButton(column, "Nothing to do").interactable = false;
    AddToggle(column, "Music").SetOn(true);
    AddSlider(column).SetValue(0.6F);
    AddTextField(column, "Your name");
    TextField& field = AddTextField(column, "");
    field.SetText("Wizard of the wide woods");
    // Includes a field with the focus in the picture, so what is drawn for it has to repeat
    // exactly as well.
    parent.scene.System<Interface>().SetFocus(&field);
    AddDropdown(column, {"English", "Suomi"});
}

void AddScripts(SceneObject& parent) {
    SceneObject& column = AddColumn(parent).object;
    // Among these are right-to-left letters with digits in between, Thai without spaces, and emoji
    // made of several code points that have to become one sign.
    for (const char* text : {"Twelve brave guardians", "Двенадцать стражей", "اثنا عشر حارسا 12", "十二人の守護者",
                             "ผู้พิทักษ์สิบสองคน", "बारह बहादुर रक्षक", "12 😀 👍🏽 ❤️ 👩‍🚀"}) {
        Text& label = AddLabel(column, text, 30);
        label.outline = 2;
        label.outlineColor = style::EDGE;
    }
}

/// Everything on one screen, as it was drawn.
PicturePixels Draw(const std::filesystem::path& file) {
    // Declared before the window, which refers to the scene, so it is destroyed after it.
    TestScene test;
    test.scene.sprites.Load(BUILD_FOLDER "/data/Resources/Art");
    test.scene.Create("camera").Add<Camera>().background = Color::Hex(0x304030);
    SceneObject& root = test.scene.Create("canvas").Add<Canvas>().object;
    SceneObject& left = AddPanel(root, {400, 660}).object;
    // Panels 400 wide at -420, 0 and 420 reach from -620 to 620 with gaps of 20 between them.
    left.Rect().SetAnchoredPosition({-420, 0});
    AddControls(left);
    AddScripts(AddPanel(root, {400, 660}).object);
    SceneObject& right = AddPanel(root, {400, 660}).object;
    right.Rect().SetAnchoredPosition({420, 0});
    ScrollView& list = AddList(right);
    for (int row = 1; row <= 20; ++row)
        AddButton(*list.content, "Row " + std::to_string(row));

    Window window(test.scene, "Interface", Window::Place::OFF_SCREEN);
    test.Frames(3);
    window.SavePng(file);
    // EXPECT and not ASSERT, since ASSERT can only be used in functions that return void.
    EXPECT_LE(window.NumDrawCalls(), 16);  // the pictures lie on some pages
    EXPECT_EQ(test.logger.Text(), "");
    return ReadPicture(ReadFile(file));
}

TEST_F(InterfacePictureTest, TextsAndControlsLookTheSameEveryTime) {
    const TemporaryFolder folder;
    const PicturePixels first = Draw(folder / "first.png");
    const PicturePixels second = Draw(folder / "second.png");
    EXPECT_EQ(first.pixels, second.pixels);
}

}  // namespace
}  // namespace zandrel
