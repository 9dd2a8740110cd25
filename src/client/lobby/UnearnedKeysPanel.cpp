#include "client/lobby/UnearnedKeysPanel.h"

#include <cmath>
#include <string>
#include <utility>

#include "accounts/DrovanBackendService.h"
#include "client/app/ButtonSound.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/ScreenManager.h"
#include "client/app/StringFormatManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/ui/Tip.h"
#include "core/Format.h"
#include "engine/animation/Tweens.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/ElementGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

constexpr float LEFT = 18;
constexpr float ABOVE_TIMER = 8;

}  // namespace

UnearnedKeysPanel::UnearnedKeysPanel(const std::vector<KeyType>& kinds) : group(object.Add<ElementGroup>()) {
    object.Add<Image>("interface/panel");
    const bool isAlone = kinds.size() == 1;
    for (const KeyType kind : kinds)
        lines.push_back(AddLine(kind, isAlone ? 0.5F : lines.empty() ? 0.72F : 0.3F));
    Text& tip = AddTip(object, {300, 84});
    tip.object.Parent()->Rect().SetAnchors({0, 1});
    tip.object.Parent()->Rect().SetPivot({0, 0});
    object.Add<Button>().Clicked.Add([this, &tip] { ShowTip(tip, Translate(object, "Lobby/UnearnedKeysTip")); });
    object.Add<ButtonSound>(*gameManager.audioManager);
}

UnearnedKeysPanel::Line UnearnedKeysPanel::AddLine(KeyType keyType, float height) {
    SceneObject& icon = AddRectangle(object, "Key", {30, 30});
    icon.Rect().SetAnchors({0, height});
    icon.Rect().SetAnchoredPosition({24, 0});
    icon.Add<Image>(keyType == KeyType::VICTORY ? "items/victory-keys" : "items/regular-keys").catchesPointer = false;
    const auto addText = [&](float size, float above) -> Text& {
        Text& text = AddLabel(object, "", size);
        text.outline = 0;
        text.style.align = TextAlign::START;
        text.style.smallestSize = 10;
        text.rect.SetAnchors({0, height}, {1, height});
        text.rect.SetSizeDelta({-54, 20});
        text.rect.SetAnchoredPosition({LEFT, above});
        return text;
    };
    Text& unearned = addText(17, ABOVE_TIMER);
    Text& timer = addText(13, -9);
    timer.color = style::FAINT_TEXT;
    return {keyType, &unearned, &timer};
}

void UnearnedKeysPanel::OnFrame() {
    const bool hasRoom = lines.size() == 1 || !gameManager.screenManager->IsScreenSmall();
    const bool isShown = hasRoom && gameManager.backendService->IsUserDataLoaded();
    group.alpha = isShown ? 1 : 0;
    if (!isShown) return;
    for (Line& line : lines)
        UpdateKeyTimer(line);
}

void UnearnedKeysPanel::UpdateKeyTimer(Line& line) const {
    KeyInventory& keys = gameManager.metagameManager->GetKeyInventory(line.keyType);
    if (!keys.IsPoolFull()) gameManager.metagameManager->UpdateKeyTimerLocally(keys);
    const std::int64_t seconds = keys.IsPoolFull() ? 0 : keys.nextGrantSeconds;
    if (line.keys != keys.unearnedKeys) CountTo(line, keys);
    if (std::exchange(line.shownSeconds, seconds) == seconds) return;
    line.unearned->rect.SetAnchoredPosition({LEFT, seconds <= 0 ? 0.0F : ABOVE_TIMER});
    line.timer->SetText(seconds <= 0 ? std::string()
                                     : scene.System<LumoLocalization>().GetTranslationText(
                                           "Lobby/KeysIn", {{"count", std::to_string(keys.keyGrantAmount)},
                                                            {"time", StringFormatManager::FormatTimer(seconds)}}));
}

/// What came lately is added while the player watches.
void UnearnedKeysPanel::CountTo(Line& line, const KeyInventory& keys) {
    const int from = line.keys < 0 ? keys.unearnedKeys - keys.recentlyGrantedUnearnedKeys : line.keys;
    line.keys = keys.unearnedKeys;
    const auto show = [text = line.unearned, most = keys.maxUnearnedKeys](float count) {
        text->SetText(Format("{0}/{1}", std::lround(count), most));
    };
    KillTweens(*line.unearned);
    show(static_cast<float>(from));
    Change(line.unearned->object, static_cast<float>(from), static_cast<float>(line.keys), 1, show).SetDelay(1);
}

}  // namespace zandrel
