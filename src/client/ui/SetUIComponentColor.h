#pragma once

#include <cstdint>
#include <optional>

#include "engine/draw/Color.h"
#include "engine/scene/Component.h"
#include "schema/Types.h"

namespace zandrel {

/// Colours the image or the text on its object with a colour of the palette: a hue, a saturation and a brightness,
/// each by its name.
class SetUIComponentColor final : public Component {
public:
    enum class UIHue {
        TEAL,
        GOLD,
        BLUE,
        ORANGE,
        LV_PINK,
        GEM_GREEN,
        RED,
        RARITY_LEVEL1,
        RARITY_LEVEL2,
        RARITY_LEVEL3,
        RARITY_LEVEL4,
        RARITY_LEVEL5,
        RARITY_LEVEL6,
        PEACH,
    };
    enum class UISat { FULL, HIGH, MID, LOW, MIN, NONE };
    enum class UIVal { MAX, BRIGHT, MEDIUM, DARK, BLACK, MEDIUM_DARK };

    /// Changes what it has, and leaves the rest.
    struct UIComponentColor {
        std::optional<UIHue> hue;
        std::optional<UISat> sat;
        std::optional<UIVal> val;
    };

    explicit SetUIComponentColor(UIHue hue = UIHue::TEAL, UISat sat = UISat::HIGH, UIVal val = UIVal::MAX)
        : uiHue(hue), uiSat(sat), uiVal(val) {}

    UIHue uiHue;
    UISat uiSat;
    UIVal uiVal;

    static Color ColorOf(UIHue hue, UISat sat, UIVal val, std::uint8_t alpha = 255);

    Color SelectedColor() const { return ColorOf(uiHue, uiSat, uiVal, alpha); }
    void SetColor();
    void SetColor(const UIComponentColor& change);
    void SetColor(RarityType rarity);
    void SetAlpha(std::uint8_t value);

    void OnCreated() override { SetColor(); }

private:
    std::uint8_t alpha = 255;
};

}  // namespace zandrel
