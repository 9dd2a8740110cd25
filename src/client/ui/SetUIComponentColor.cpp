/*
 * Turns three palette names into a colour and puts it on the image or text of its object. The
 * overloads of SetColor that take a change or a rarity store the names first and then call the
 * plain one, which does the painting. The names are public: after writing them directly, call
 * SetColor, or the old colour stays.
 */
#include "client/ui/SetUIComponentColor.h"

#include <array>

#include "engine/scene/SceneObject.h"
#include "engine/ui/Image.h"
#include "engine/ui/Style.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

// Indexed by UIHue, so the order must match that enum. The 0 after RED is RARITY_LEVEL1.
constexpr std::array<double, 14> HUES{style::TEAL, style::GOLD, style::BLUE, style::ORANGE, style::PINK, style::GREEN,
                                      style::RED,  0,           90,          200,           260,         25,
                                      48,          style::PEACH};
// Their rounding to floats decides some channels.
constexpr std::array<float, 6> SATURATIONS{1, 0.8F, 0.6F, 0.3F, 0.12F, 0};
// In the order of UIVal, not of brightness: MEDIUM_DARK comes last with 0.45.
constexpr std::array<float, 6> BRIGHTNESSES{1, 0.8F, 0.6F, 0.3F, 0.15F, 0.45F};

/// 0 for a number that comes from outside and means nothing.
template <class Values, class Name>
double ValueOf(const Values& values, Name name) {
    // A negative number becomes a huge index here, so the one comparison catches both ends.
    const auto index = static_cast<std::size_t>(name);
    return index < values.size() ? values[index] : 0;
}

}  // namespace

Color SetUIComponentColor::ColorOf(UIHue hue, UISat sat, UIVal val, std::uint8_t alpha) {
    return Hsv(ValueOf(HUES, hue), ValueOf(SATURATIONS, sat), ValueOf(BRIGHTNESSES, val), alpha);
}

void SetUIComponentColor::SetColor() {
    // Where an object has both, the image is coloured and the text left alone.
    if (auto* image = object.Find<Image>()) {
        image->color = SelectedColor();
    } else if (auto* text = object.Find<Text>()) {
        text->color = SelectedColor();
    }
}

void SetUIComponentColor::SetColor(const UIComponentColor& change) {
    uiHue = change.hue.value_or(uiHue);
    uiSat = change.sat.value_or(uiSat);
    uiVal = change.val.value_or(uiVal);
    SetColor();
}

void SetUIComponentColor::SetColor(RarityType rarity) {
    const bool isRare = rarity >= RarityType::LEVEL2 && rarity <= RarityType::LEVEL6;
    const int level = isRare ? rarity - RarityType::LEVEL1 : 0;
    // Counts on from RARITY_LEVEL1, so those six hues must stay in a row: LEVEL3 gives
    // RARITY_LEVEL3, hue 200. Level 1 and anything out of range lose their saturation and come out
    // white.
    uiHue = static_cast<UIHue>(static_cast<int>(UIHue::RARITY_LEVEL1) + level);
    uiSat = isRare ? UISat::MID : UISat::NONE;
    uiVal = UIVal::MAX;
    SetColor();
}

void SetUIComponentColor::SetAlpha(std::uint8_t value) {
    if (alpha == value) return;
    alpha = value;
    SetColor();
}

}  // namespace zandrel
