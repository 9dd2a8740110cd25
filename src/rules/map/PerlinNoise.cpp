/*
 * Makes heights by adding up octaves of one wrapping grid of random values, read between its cells
 * by bilinear weighting. The grid is drawn on first use, so later heights come from the same
 * values.
 */
#include "rules/map/PerlinNoise.h"

#include <algorithm>

#include "rules/math/SimpleRNG.h"

namespace zandrel {

PerlinNoise::PerlinNoise(int noiseWidth, int noiseHeight, SimpleRNG& generator)
    : simpleRNG(generator), width(noiseWidth), height(noiseHeight) {}

void PerlinNoise::GenerateNoise() {
    if (!noise.empty()) return;
    noise.resize(static_cast<std::size_t>(width) * static_cast<std::size_t>(height));
    for (float& value : noise)
        value = (static_cast<float>(simpleRNG.GetUniform()) - 0.5F) * 2;
}

// Needs the noise drawn first. The whole part picks a cell and the one before it, wrapping at the
// border: with width 8, x = 0.25 takes a quarter of column 0 and three quarters of column 7.
float PerlinNoise::GetSmoothNoise(float x, float y) const {
    const int column = static_cast<int>(x);
    const int row = static_cast<int>(y);
    const float partX = x - static_cast<float>(column);
    const float partY = y - static_cast<float>(row);
    const int x1 = (column + width) % width;
    const int y1 = (row + height) % height;
    const int x0 = (column + width - 1) % width;
    const int y0 = (row + height - 1) % height;
    return partX * partY * At(x1, y1) + partX * (1 - partY) * At(x1, y0) + (1 - partX) * partY * At(x0, y1) +
           (1 - partX) * (1 - partY) * At(x0, y0);
}

float PerlinNoise::GetRandomHeight(float x, float y, float maxHeight, float frequency, float amplitude,
                                   float persistence, int octaves) {
    GenerateNoise();
    float sum = 0;
    for (int octave = 0; octave < octaves; ++octave) {
        sum += amplitude * GetSmoothNoise(frequency * x, frequency * y);
        amplitude *= persistence;
        frequency *= 2;
    }
    // Octaves can add up past 1: amplitude 1 and persistence 0.5 reach 1.75 after three.
    return std::clamp(sum, -1.0F, 1.0F) * maxHeight;
}

}  // namespace zandrel
