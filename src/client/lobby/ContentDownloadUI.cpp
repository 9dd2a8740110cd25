/*
 * Gives the asset bundle manager a face: it answers whether a question may be put now, puts it in
 * a dialog with two buttons, and draws the progress that is reported. The manager holds two
 * callbacks into this object from OnCreated until OnDestroyed, and the progress comes by
 * subscription.
 */
#include "client/lobby/ContentDownloadUI.h"

#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/tutorial/TutorialManager.h"
#include "client/ui/DialogManager.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Looks.h"
#include "engine/ui/ProgressBar.h"
#include "engine/ui/Text.h"

namespace zandrel {

void ContentDownloadUI::OnCreated() {
    // First, because ShowProgress uses the widgets without a check for null.
    Build();
    AssetBundleManager& bundles = *gameManager.assetBundleManager;
    bundles.canAsk = [this] {
        const TutorialManager& tutorials = *gameManager.tutorialManager;
        return gameManager.gameState == GameState::LOBBY && tutorials.IsInitialized() &&
               !tutorials.IsTutorialActive() && !gameManager.dialogManager->IsDialogShowing();
    };
    bundles.ask = [this](const DownloadQuestion& question) { Ask(question); };
    news = bundles.DownloadProgressEvent.Subscribe(
        [this](std::int64_t here, std::int64_t all) { ShowProgress(here, all); });
}

void ContentDownloadUI::OnDestroyed() {
    // Both callbacks capture this object, so they must not outlive it.
    gameManager.assetBundleManager->ask = {};
    gameManager.assetBundleManager->canAsk = {};
}

void ContentDownloadUI::Build() {
    constexpr Vector2 SIZE{320, 44};
    constexpr float BAR_HEIGHT = 12;
    object.Rect().Stretch();
    progress = &AddRectangle(object, "Progress", SIZE);
    progress->Rect().SetCorner({0.5F, 0}, {0, style::GAP / 2});
    line = &AddLabel(*progress, "", 16);
    // The text takes 44 - 12 = 32 in height and moves up by 6, while the bar moves down by 16, so
    // the two meet without overlapping.
    line->rect.SetSize({SIZE.x, SIZE.y - BAR_HEIGHT});
    line->rect.SetAnchoredPosition({0, BAR_HEIGHT / 2});
    bar = &AddProgressBar(*progress, {SIZE.x, BAR_HEIGHT});
    bar->object.Rect().SetAnchoredPosition({0, (BAR_HEIGHT - SIZE.y) / 2});
    progress->SetActive(false);
}

void ContentDownloadUI::Ask(const DownloadQuestion& question) const {
    gameManager.dialogManager->ShowTwoButton(
        Translate(object, question.title),
        Translate(object, question.message, {{"downloadSize", question.downloadSize}}),
        Translate(object, question.agree), question.onAgreed, Translate(object, question.refuse), {});
}

void ContentDownloadUI::ShowProgress(std::int64_t here, std::int64_t all) const {
    constexpr std::int64_t MEGABYTE = 1'000'000;
    progress->SetActive(here < all);
    // A total of 0 fills the bar, which avoids a division by zero.
    bar->SetFilled(all > 0 ? static_cast<float>(here) / static_cast<float>(all) : 1);
    // What is here is rounded down and the total up: 2,500,000 of 7,200,000 bytes reads 2 of 8. So
    // the first number stays below the second while anything is missing.
    line->SetText(Translate(
        object, "Lobby/Downloading",
        {{"here", std::to_string(here / MEGABYTE)}, {"all", std::to_string((all + MEGABYTE - 1) / MEGABYTE)}}));
}

}  // namespace zandrel
