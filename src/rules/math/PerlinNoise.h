#pragma once

#include <vector>

namespace zandrel {

class SimpleRNG;

/// Smooth random heights. The lattice behind them is drawn from the shared generator at the first question.
class PerlinNoise {
public:
    PerlinNoise(int width, int height, SimpleRNG& generator) : simpleRNG(generator), width(width), height(height) {}

    float GetSmoothNoise(float x, float y);
    /// Within ±`maxHeight`; each octave is twice as fine as the one before.
    float GetRandomHeight(float x, float y, float maxHeight, float frequency, float amplitude, float persistence,
                          int octaves);

private:
    void GenerateNoise();
    float At(int column, int row) const;

    SimpleRNG& simpleRNG;
    int width;
    int height;
    std::vector<float> noise;
};

}  // namespace zandrel
