/*
 * Builds and drives the screen that covers the game while a client is made. The manager keeps one
 * Ref to a Screen component, which creates its own camera, canvas, text line, spinner and answer
 * buttons in its constructor. Texts and problems are passed on only while that Ref is set, so
 * ShowLoadingScreen has to come first. The screen is either loading or has a problem, and the
 * manager keeps the isLoading flag of FrameRate in step with that.
 */
#include "client/startup/LoadingScreenManager.h"

#include <utility>

#include "client/app/LumoLocalizedBehaviour.h"
#include "client/app/SafeArea.h"
#include "client/app/ScreenManager.h"
#include "client/ui/LoadingSpinner.h"
#include "client/ui/PanelPage.h"
#include "client/ui/ScreenLooks.h"
#include "engine/draw/Camera.h"
#include "engine/draw/FrameRate.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

// Shared by the canvas and the camera below: the camera sees this layer alone, so content on
// another one would not appear.
constexpr const char* LAYER = "Start";
// The band, the words, the buttons and the spinner are all placed by this height, measured from
// the lower edge of the safe area.
constexpr float BAND_HEIGHT = 66;
constexpr Vector2 CHOICE{220, 52};

Button& AddChoice(SceneObject& row, const char* text, const Color& color) {
    Button& button = AddButton(row, "", color);
    button.object.Rect().SetSize(CHOICE);
    Text& label = *button.object.FindBelow<Text>(SceneObject::Finding::ALL);
    label.style.size = 22;
    label.style.smallestSize = 14;
    label.object.Add<LumoLocalizedText>(text);
    return button;
}

}  // namespace

// The pointers to the line, the spinner and the problem are set by Build within the constructor,
// so SetText and ShowProblem can use them without a check.
class LoadingScreenManager::Screen final : public Component {
public:
    Screen() {
        auto& camera = object.Add<Camera>();
        camera.depth = 1;  // over whatever the client shows behind it
        camera.SeeOnly({LAYER});
        auto& screenManager = object.Add<ScreenManager>();
        screenManager.mainCamera = Ref<Camera>(&camera);
        SceneObject& content = object.Child("Screen");
        auto& canvas = content.Add<Canvas>();
        canvas.SetLayer(LAYER);
        canvas.camera = Ref<Camera>(&camera);
        screenManager.SetMainCanvas(canvas);
        Build(content, screenManager);
    }

    void SetText(const std::string& locID) {
        line->SetTranslation(locID);
        SetHasProblem(false);
    }
    void ShowProblem(const std::string& locID, std::function<void()> retry, std::function<void()> playOffline) {
        line->SetTranslation(locID);
        // Both answers are replaced with each problem. SetText leaves them as they are and only
        // hides the buttons.
        onRetry = std::move(retry);
        onPlayOffline = std::move(playOffline);
        SetHasProblem(true);
    }

private:
    /// The choices stand at the end of the band, and the words beside them.
    void SetHasProblem(bool has) {
        problem->SetActive(has);
        spinner->SetActive(!has);
        // Makes room for the buttons: they are 440 plus one gap wide, so with a problem the words
        // end at 440 plus the gap plus two margins from the right edge, and without one at a
        // single margin.
        const float choices = has ? problem->Rect().Width() + style::MARGIN : 0;
        line->object.Rect().SetOffsetMax({-style::MARGIN - choices, BAND_HEIGHT});
    }
    void Build(SceneObject& content, ScreenManager& screenManager) {
        AddBackdrop(content, "scenes/gates");
        Text& title = AddTitle(content, "ZANDREL", 118);
        title.rect.SetSize({900, 190});
        title.rect.SetPlace({0.5F, 0.75F}, {0, 0});

        SceneObject& safe = content.Child("Safe");
        safe.Rect().Stretch();
        safe.Add<SafeArea>(screenManager);
        BuildBand(safe);
        BuildLine(safe);
        BuildProblem(safe);
    }
    /// Below the words, and on to the edges of the screen.
    static void BuildBand(SceneObject& safe) {
        SceneObject& ground = AddRectangle(safe, "Band", {0, 0});
        // Anchored to the lower edge over the full width. The offsets then push the sides and the
        // bottom past the safe area, while the top stays at BAND_HEIGHT, where the words end too.
        ground.Rect().SetAnchors({0, 0}, {1, 0});
        ground.Rect().SetOffsetMin({-BEYOND_SAFE_AREA, -BEYOND_SAFE_AREA});
        ground.Rect().SetOffsetMax({BEYOND_SAFE_AREA, BAND_HEIGHT});
        ground.Add<Image>().color = style::EDGE.WithAlpha(0.82F);
        SceneObject& edge = AddRectangle(ground, "Edge", {0, 4});
        edge.Rect().SetAnchors({0, 1}, {1, 1});
        edge.Add<Image>().color = style::MARK;
    }
    void BuildLine(SceneObject& safe) {
        Text& text = AddLabel(safe, "", 22);
        text.rect.SetAnchors({0, 0}, {1, 0});
        text.rect.SetOffsetMin({style::MARGIN, 0});
        text.rect.SetOffsetMax({-style::MARGIN, BAND_HEIGHT});
        text.style.smallestSize = 14;
        line = &text.object.Add<LumoLocalizedText>("Generic/LoadingDotDotDot");
        spinner = &AddSpinner(safe, 16).object;
        // Centred 66 + 34 = 100 above the lower edge, clear of the band.
        spinner->Rect().SetPlace({0.5F, 0}, {0, BAND_HEIGHT + 34});
    }
    void BuildProblem(SceneObject& safe) {
        problem = &AddRectangle(safe, "Problem", {2 * CHOICE.x + style::GAP, CHOICE.y});
        // With the pivot in the middle of the right side, a place at half the band's height
        // centres the buttons in it: 52 high around 33, they reach from 7 to 59 of 66.
        problem->Rect().SetPivot({1, 0.5F});
        problem->Rect().SetPlace({1, 0}, {-style::MARGIN, BAND_HEIGHT / 2});
        SceneObject& row = AddRow(*problem).object;
        // The handler reads the member when the button is clicked, so a later ShowProblem changes
        // the answer without connecting the button again.
        AddChoice(row, "Loading/Retry", style::BUTTON).Clicked.Add([this] { Call(onRetry); });
        AddChoice(row, "Loading/PlayOffline", style::MAIN_BUTTON).Clicked.Add([this] { Call(onPlayOffline); });
        problem->SetActive(false);
    }
    /// The answer may end this screen.
    static void Call(const std::function<void()>& answer) {
        // Calls a copy, because the member is destroyed with the screen and a function must not
        // vanish while it runs. An empty answer does nothing.
        if (const auto called = answer) called();
    }

    LumoLocalizedText* line = nullptr;
    SceneObject* spinner = nullptr;
    SceneObject* problem = nullptr;
    std::function<void()> onRetry;
    std::function<void()> onPlayOffline;
};

void LoadingScreenManager::ShowLoadingScreen() {
    if (!screen) screen = Ref<Screen>(&scene.Create("LoadingScreen").Add<Screen>());
    scene.System<FrameRate>().isLoading = true;
}

void LoadingScreenManager::HideLoadingScreen() {
    if (screen) screen->object.Destroy();
    // Emptied here so that IsShown is false from now on and a later ShowLoadingScreen makes a new
    // screen.
    screen = {};
    scene.System<FrameRate>().isLoading = false;
}

void LoadingScreenManager::SetLoadingText(const std::string& locID) {
    if (!screen) return;
    screen->SetText(locID);
    // Set again because an earlier ShowProblem has cleared it; a new text means that work goes on.
    scene.System<FrameRate>().isLoading = true;
}

void LoadingScreenManager::ShowProblem(const std::string& locID, std::function<void()> retry,
                                       std::function<void()> playOffline) {
    if (!screen) return;
    screen->ShowProblem(locID, std::move(retry), std::move(playOffline));
    // Nothing is being loaded while the player is asked for an answer.
    scene.System<FrameRate>().isLoading = false;
}

}  // namespace zandrel
