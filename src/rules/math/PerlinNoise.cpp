/*
 * Blends random values on a lattice into smooth heights. GetRandomHeight adds up octaves from
 * GetSmoothNoise, which has GenerateNoise fill the lattice if it is still empty and reads four
 * neighbours through At. Filling takes width times height draws from the shared generator, so the
 * moment of the first question shifts every later draw.
 */
#include "rules/math/PerlinNoise.h"

#include <algorithm>

#include "rules/math/SimpleRNG.h"

namespace zandrel {

void PerlinNoise::GenerateNoise() {
    if (!noise.empty()) return;
    noise.resize(static_cast<std::size_t>(width) * static_cast<std::size_t>(height));
    // Stretches the draw from 0..1 to -1..1: 0.75 becomes 0.5.
    for (float& value : noise)
        value = (static_cast<float>(simpleRNG.GetUniform()) - 0.5F) * 2;
}

// The lattice lies column by column and repeats in both directions.
float PerlinNoise::At(int column, int row) const {
    // The remainder of a negative number is negative, so the size is added: -1 in a size of 8
    // gives 7.
    const auto wrap = [](int place, int size) { return (place % size + size) % size; };
    const int x = wrap(column, width);
    const int y = wrap(row, height);
    return noise[static_cast<std::size_t>(x) * static_cast<std::size_t>(height) + static_cast<std::size_t>(y)];
}

float PerlinNoise::GetSmoothNoise(float x, float y) {
    GenerateNoise();
    const int i = static_cast<int>(x);
    const int j = static_cast<int>(y);
    const float fx = x - static_cast<float>(i);
    const float fy = y - static_cast<float>(j);
    // The four weights add up to 1. At x = 2.25 column 2 counts for 0.25 and column 1 for 0.75.
    float value = fx * fy * At(i, j);
    value += fx * (1 - fy) * At(i, j - 1);
    value += (1 - fx) * fy * At(i - 1, j);
    value += (1 - fx) * (1 - fy) * At(i - 1, j - 1);
    return value;
}

float PerlinNoise::GetRandomHeight(float x, float y, float maxHeight, float frequency, float amplitude,
                                   float persistence, int octaves) {
    float sum = 0;
    for (int octave = 0; octave < octaves; ++octave) {
        sum += amplitude * GetSmoothNoise(frequency * x, frequency * y);
        amplitude *= persistence;
        frequency *= 2;
    }
    // Octaves can add up beyond 1: amplitude 1 and persistence 0.5 reach up to 1.75 after three.
    return std::clamp(sum, -1.0F, 1.0F) * maxHeight;
}

}  // namespace zandrel
