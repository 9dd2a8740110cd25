/*
 * Checks the small numeric helpers behind maps and movement: rounding to cells, smoothed noise,
 * conversion to whole numbers, cell corners, rotation steps and angular sectors. The tests are
 * independent of each other and need no match. They concentrate on boundaries, where a slightly
 * different rule would choose another cell or direction.
 */
#include <gtest/gtest.h>
#include <limits>

#include "rules/map/PerlinNoise.h"
#include "rules/map/Sector.h"
#include "rules/math/KessMath.h"
#include "rules/math/Point4.h"
#include "rules/math/RotationUtil.h"
#include "rules/math/SharedMathExtensions.h"
#include "rules/math/SimpleRNG.h"

namespace zandrel {
namespace {

TEST(GridHelpersTest, PositionsHalfwayBetweenCellsGoToTheEvenOne) {
    // Halves go to the even neighbour, so 2.5 gives 2 and 3.5 gives 4. Rounding halves away from
    // zero would give 3 for the first.
    EXPECT_EQ(Vector2i::Create(2.5F, -2.5F), (Vector2i{2, -2}));
    EXPECT_EQ(Vector2i::Create(3.5F, 0.49F), (Vector2i{4, 0}));
    EXPECT_EQ(Vector2i::Round({0.5F, 1.5F}), (Vector2i{0, 2}));
}

TEST(GridHelpersTest, NoiseRepeatsItselfAndLeansOnTheCellBefore) {
    SimpleRNG generator;
    PerlinNoise noise(3, 2, generator);
    noise.GenerateNoise();
    // A second generator with the same default seed replays the draws behind the noise. They are
    // taken column by column and stretched from 0..1 to -1..1; another order would put them in the
    // wrong cells.
    SimpleRNG same;
    float drawn[3][2];
    for (auto& column : drawn) {
        for (float& value : column)
            value = (static_cast<float>(same.GetUniform()) - 0.5F) * 2;
    }
    // Whole coordinates run one ahead of the array indices, so (1, 1) reads the first cell and (3,
    // 2) the last.
    EXPECT_EQ(noise.GetSmoothNoise(1, 1), drawn[0][0]);
    EXPECT_EQ(noise.GetSmoothNoise(3, 2), drawn[2][1]);
    // Between cells the value is blended: at 1.25 a quarter comes from the second column and three
    // quarters from the first.
    EXPECT_FLOAT_EQ(noise.GetSmoothNoise(1.25F, 1), 0.25F * drawn[1][0] + 0.75F * drawn[0][0]);
}

TEST(GridHelpersTest, WholeNumbersStayInTheirRange) {
    constexpr int HIGHEST = std::numeric_limits<int>::max();
    // A plain cast would cut -0.5 to 0; the floor has to go down to -1.
    EXPECT_EQ(SharedMathExtensions::FloorToInt(-0.5F), -1);
    EXPECT_EQ(SharedMathExtensions::CeilToInt(1.01F), 2);
    // The value does not fit an int, and converting it directly would be undefined, so the result
    // stops at the highest int.
    EXPECT_EQ(SharedMathExtensions::CeilToInt(1e20F), HIGHEST);
    EXPECT_TRUE(SharedMathExtensions::IsInt(3));
    EXPECT_FALSE(SharedMathExtensions::IsInt(3.25F));
}

TEST(GridHelpersTest, ACellHasFourCorners) {
    const Point4 corners({4, 7});
    EXPECT_EQ(corners[1], (Point{5, 7}));
    EXPECT_EQ(corners[2], (Point{4, 8}));
    try {
        // Index 4 is one past the last corner. If nothing is thrown, FAIL ends the test.
        corners[4];
        FAIL();
    } catch (const std::out_of_range& error) {
        EXPECT_STREQ(error.what(), "Point index out of range4");
    }
}

TEST(GridHelpersTest, AnglesGoToTheNearestOfEightDirections) {
    // Half the distance between two neighbouring directions, so a direction changes at odd
    // multiples of it: 0.99 of it still rounds to zero, the full amount goes to the next step.
    constexpr float EIGHTH = KessMath::PI * 0.125F;
    const struct {
        float radians;
        RotationEnum step;
    } cases[] = {
        {0, RotationEnum::ZERO},
        {0.99F * EIGHTH, RotationEnum::ZERO},
        {EIGHTH, RotationEnum::PI_1_4},
        {-EIGHTH, RotationEnum::MINUS_PI_1_4},
        {4 * EIGHTH, RotationEnum::PI_1_2},
        {-4 * EIGHTH, RotationEnum::MINUS_PI_1_2},
        {6 * EIGHTH, RotationEnum::PI_3_4},
        {-6 * EIGHTH, RotationEnum::MINUS_PI_3_4},
        {KessMath::PI, RotationEnum::PI},
        {-KessMath::PI, RotationEnum::PI},
        {std::numeric_limits<float>::quiet_NaN(), RotationEnum::ZERO},
    };
    for (const auto& [radians, step] : cases) {
        EXPECT_EQ(RotationUtil::ConvertRotationToEnum(radians), step) << radians;
        // Converting a step to an angle and back must return the same step, including the one
        // chosen for NaN.
        const float back = RotationUtil::ConvertRotationEnumToFloat(step);
        EXPECT_EQ(RotationUtil::ConvertRotationToEnum(back), step) << radians;
    }
}

TEST(GridHelpersTest, SectorsOverlapAndJoin) {
    // A sector is a start angle and a width. From 0 to 1 and from 0.5 to 1.5 share {0.5, 0.5} and
    // join to {0, 1.5}. Sectors that merely touch share nothing, and an empty one adds nothing to
    // a union, even though its start is 0.
    const struct {
        Sector a;
        Sector b;
        Sector intersection;
        Sector joined;
    } cases[] = {
        {{0, 1}, {0.5F, 1}, {0.5F, 0.5F}, {0, 1.5F}},
        {{0, 1}, {1, 1}, {0, 0}, {0, 2}},
        {{0, 1}, {2, 1}, {0, 0}, {0, 3}},  // the gap belongs to it
        {{0, 0}, {2, 1}, {0, 0}, {2, 1}},
        {{2, 1}, {0, 0}, {0, 0}, {2, 1}},
    };
    for (const auto& [a, b, intersection, joined] : cases) {
        Sector result;
        result.setIntersection(a, b);
        EXPECT_EQ(result.alpha, intersection.alpha);
        EXPECT_EQ(result.theta, intersection.theta);
        result.setUnion(a, b);
        EXPECT_EQ(result.alpha, joined.alpha);
        EXPECT_EQ(result.theta, joined.theta);
    }

    Sector seen;
    // The first point is the corner and the other two give the directions, here at a right angle.
    // Below, both lie in the same direction, which leaves no width.
    seen.setFromCoords({1, 1}, {2, 1}, {1, 2}, true);
    EXPECT_FLOAT_EQ(seen.theta, KessMath::PI / 2);
    seen.setFromCoords({1, 1}, {2, 2}, {3, 3}, true);
    EXPECT_TRUE(seen.IsEmpty());
}

}  // namespace
}  // namespace zandrel
