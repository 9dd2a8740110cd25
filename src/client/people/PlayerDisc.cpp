/*
 * Draws a round sign with a letter, and on request a small dot at its edge. Letter and colour are
 * both worked out from the name alone, so the same name looks the same wherever it is shown. The
 * dot is a snapshot: nothing here listens for changes, so `ShowPresence` must be called again when
 * they happen.
 */
#include "client/people/PlayerDisc.h"

#include <algorithm>

#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/people/AllianceManager.h"
#include "client/people/People.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

constexpr float SIGN = 24;
constexpr Color DOT_IS_HERE = Color::Hex(0x5FD13C);
constexpr Color DOT_PLAYS = Color::Hex(0x3FA0F0);
constexpr Color IS_AWAY = Color::Hex(0x64808C);

/// The bytes of the first character.
std::string FirstLetter(const std::string& text) {
    // The search starts after the first byte and skips UTF-8 continuation bytes: for "Éa" (C3 89
    // 61) it stops at 61 and returns two bytes. An empty name gives an empty text.
    const auto next = std::ranges::find_if(text.begin() + !text.empty(), text.end(), [](char byte) {
        return (static_cast<unsigned char>(byte) & 0xC0U) != 0x80U;
    });
    return {text.begin(), next};
}

Color ColorOf(const std::string& name) {
    unsigned hue = 0;
    for (const char byte : name)
        hue = hue * 31 + static_cast<unsigned char>(byte);
    // One of twelve hues, 30 degrees apart. "Al" gives 65 * 31 + 108 = 2123, the remainder by 12
    // is 11, and so the hue is 330.
    constexpr unsigned HUES = 12;
    return Hsv(hue % HUES * (360.0 / HUES), 0.55, 0.68);
}

}  // namespace

PlayerDisc::PlayerDisc(float size) {
    object.Rect().SetSize({size, size});
    object.Add<LayoutSize>(size, size);
    ground = &object.Add<Image>("interface/round");
    letter = &AddLabel(object, "", size * 0.45F);
    letter->outline = 2;
    letter->rect.Stretch(4, 5, 4, 3);
    Image& edge = AddImage(object, "Presence", "interface/disc", {1, 0}, {-SIGN / 3, SIGN / 3}, {SIGN, SIGN});
    edge.color = style::EDGE;
    presence = &AddRectangle(edge.object, "Color", {SIGN * 0.68F, SIGN * 0.68F}).Add<Image>("interface/disc");
    edge.object.SetActive(false);
}

void PlayerDisc::ShowName(const std::string& playerName) {
    const Culture& culture = gameManager.lumoLocalization.CurrentCulture();
    letter->SetText(culture.UpperCase(FirstLetter(playerName)));
    ground->color = ColorOf(playerName);
}

void PlayerDisc::ShowPresence(const std::string& playerId) {
    const AllianceManager& alliances = *gameManager.people->allianceManager;
    // Playing is asked first, as it says more than being online.
    presence->color = alliances.IsPlaying(playerId) ? DOT_PLAYS : alliances.IsOnline(playerId) ? DOT_IS_HERE : IS_AWAY;
    presence->object.Parent()->SetActive(true);
}

}  // namespace zandrel
