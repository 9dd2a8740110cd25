/*
 * Puts a palette component on an image and reads the image's colour after each change, first by
 * hue, saturation and value, then by rarity. Each SetColor must take effect at once, as no frame
 * runs in between.
 */
#include <gtest/gtest.h>

#include "client/ui/SetUIComponentColor.h"
#include "engine/TestScene.h"
#include "engine/ui/Image.h"

namespace zandrel {
namespace {

TEST(SetUIComponentColorTest, NamesStandForTheColoursOfThePalette) {
    using Palette = SetUIComponentColor;
    TestScene test;
    auto& image = test.scene.Create("Image").Add<Image>();
    auto& palette = image.object.Add<Palette>(Palette::UIHue::TEAL, Palette::UISat::FULL, Palette::UIVal::MAX);
    // Rounding to whole bytes keeps float error out of the comparison: 216 / 255 is about 0.847
    // and comes back as 216.
    const auto bytes = [&] {
        return std::array{std::lround(image.color.r * 255), std::lround(image.color.g * 255),
                          std::lround(image.color.b * 255)};
    };
    EXPECT_EQ(bytes(), (std::array{0L, 233L, 255L}));
    palette.SetColor({.hue = Palette::UIHue::GOLD, .sat = Palette::UISat::MID});
    EXPECT_EQ(bytes(), (std::array{255L, 216L, 101L}));
    palette.SetColor(RarityType::LEVEL2);
    EXPECT_EQ(bytes(), (std::array{178L, 255L, 101L}));
    palette.SetColor(RarityType::LEVEL1);
    EXPECT_EQ(bytes(), (std::array{255L, 255L, 255L}));
}

}  // namespace
}  // namespace zandrel
