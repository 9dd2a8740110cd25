/*
 * Shows one line per kind of key, with the unearned keys out of their maximum and the time until
 * more come. The constructor lays out the lines, and OnFrame passes each to UpdateKeyTimer once
 * user data is loaded. Each Line remembers what it last showed, so texts change only when the
 * numbers do, and CountTo animates from the remembered count to the new one.
 */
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
#include "client/lobby/KeyFlight.h"
#include "client/metagame/MetagameManager.h"
#include "client/ui/Tip.h"
#include "engine/animation/Tweens.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/ElementGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

UnearnedKeysPanel::UnearnedKeysPanel(const std::vector<KeyType>& kinds) : group(object.Add<ElementGroup>()) {
    constexpr Vector2 LINE{240, 48};
    const auto count = static_cast<float>(kinds.size());
    object.Rect().SetSize({LINE.x, LINE.y * count});
    object.Add<Image>("interface/panel");
    // Heights are the middles of equal shares from the top, counted by the lines added so far: two
    // kinds get 0.75 and 0.25.
    for (const KeyType kind : kinds)
        lines.push_back(AddLine(kind, 1 - (static_cast<float>(lines.size()) + 0.5F) / count));
    Text& tip = AddTip(object, {340, 84});
    RectTransform& place = tip.object.Parent()->Rect();  // beside it: the menu stands above
    place.SetAnchors({1, 0.5F});
    place.SetPivot({0, 0.5F});
    place.SetAnchoredPosition({8, 0});
    object.Add<Button>().Clicked.Add([this, &tip] { ShowTip(tip, Translate(object, "Lobby/UnearnedKeysTip")); });
    object.Add<ButtonSound>(*gameManager.audioManager);
}

UnearnedKeysPanel::Line UnearnedKeysPanel::AddLine(KeyType keyType, float height) {
    constexpr float BETWEEN = 126;  // the number, and the time
    const char* picture = keyType == KeyType::VICTORY ? "items/victory-keys" : "items/regular-keys";
    AddImage(object, "Key", picture, {0, height}, {24, 0}, {26, 26}).catchesPointer = false;
    const auto addText = [&](float size, TextAlign align, float from, float to) -> Text& {
        Text& text = AddLabel(object, "", size);
        text.outline = 0;
        text.style.align = align;
        text.style.smallestSize = 11;
        text.rect.SetAnchors({0, height});
        text.rect.SetPivot({0, 0.5F});
        text.rect.SetSize({to - from, 28});
        text.rect.SetAnchoredPosition({from, 0});
        return text;
    };
    Text& unearned = addText(17, TextAlign::START, 42, BETWEEN);
    // Needs the panel's width, which the constructor sets before it adds lines: 240 - 12 = 228, so
    // the timer is 102 wide.
    Text& timer = addText(15, TextAlign::RIGHT, BETWEEN, object.Rect().Width() - 12);
    timer.color = style::FAINT_TEXT;
    return {keyType, &unearned, &timer};
}

void UnearnedKeysPanel::OnFrame() {
    const bool isShown = gameManager.backendService->IsUserDataLoaded();
    group.alpha = isShown ? 1 : 0;
    // Lines stay untouched until the data is there, so that the first count starts from real
    // numbers.
    if (!isShown) return;
    for (Line& line : lines)
        UpdateKeyTimer(line);
}

void UnearnedKeysPanel::UpdateKeyTimer(Line& line) const {
    KeyInventory& keys = gameManager.metagameManager->GetKeyInventory(line.keyType);
    if (!keys.IsPoolFull()) gameManager.metagameManager->UpdateKeyTimerLocally(keys);
    // Compared before earned is stored below, because CountTo needs the old value to tell how many
    // keys were just earned.
    if (line.keys != keys.unearnedKeys) CountTo(line, keys);
    line.earned = keys.earnedKeys;
    const std::int64_t seconds = keys.IsPoolFull() ? 0 : keys.nextGrantSeconds;
    if (keys.IsPoolFull()) line.timer->SetText("");
    // The exchange stands first so that it also stores the 0 of a full pool; when the timer starts
    // again, its seconds differ and the text is written anew.
    if (std::exchange(line.shownSeconds, seconds) != seconds && seconds > 0)
        line.timer->SetText(TextOfNext(keys, seconds));
}

/// On a phone there is room for the time alone.
std::string UnearnedKeysPanel::TextOfNext(const KeyInventory& keys, std::int64_t seconds) const {
    const std::string time = StringFormatManager::FormatTimer(seconds * 1000);
    if (gameManager.screenManager->IsScreenSmall()) return time;
    return Translate(object, "Lobby/KeysIn", {{"count", std::to_string(keys.keyGrantAmount)}, {"time", time}});
}

/// What came lately is added while the player watches, and what was earned is taken away while it flies home.
void UnearnedKeysPanel::CountTo(Line& line, const KeyInventory& keys) const {
    const bool isFirst = line.keys < 0;
    // The first time, 12 keys of which 3 came lately count from 9 to 12. Later counts start from
    // the last target, even if the text had not reached it yet.
    const int from = isFirst ? keys.unearnedKeys - keys.recentlyGrantedUnearnedKeys : line.keys;
    // On the first call line.earned is still 0, and the difference would take the whole stock of
    // earned keys for newly earned ones.
    const float seconds = KeyFlight(isFirst ? 0 : keys.earnedKeys - line.earned).Seconds();
    line.keys = keys.unearnedKeys;
    // Text and maximum are captured by value, since the tween calls this after CountTo has
    // returned.
    const auto show = [this, text = line.unearned, most = keys.maxUnearnedKeys](float count) {
        const StringFormatManager& numbers = *gameManager.stringFormatManager;
        text->SetText(numbers.FormatInt(static_cast<int>(std::lround(count))) + Translate(object, "Generic/OutOf") +
                      numbers.FormatInt(most));
    };
    // An earlier count would otherwise go on writing to the same text.
    KillTweens(*line.unearned);
    // The tween waits for its delay of 1, so the starting number is written at once.
    show(static_cast<float>(from));
    Change(line.unearned->object, static_cast<float>(from), static_cast<float>(line.keys), seconds, show).SetDelay(1);
}

}  // namespace zandrel
