#pragma once

#include <cstddef>
#include <vector>

namespace zandrel {

class SimpleRNG;

/// Hills and hollows by chance, of which neighbours are alike. The noise repeats itself beyond its size.
class PerlinNoise {
public:
    PerlinNoise(int width, int height, SimpleRNG& generator);

    /// Draws the noise, once.
    void GenerateNoise();
    /// From -1 to 1, for a place that is not negative.
    float GetSmoothNoise(float x, float y) const;
    /// Each octave is twice as fine as the one before it, and `persistence` times as high.
    float GetRandomHeight(float x, float y, float maxHeight, float frequency, float amplitude, float persistence,
                          int octaves);

private:
    float At(int x, int y) const {
        return noise[static_cast<std::size_t>(x) * static_cast<std::size_t>(height) + static_cast<std::size_t>(y)];
    }

    SimpleRNG& simpleRNG;
    const int width;
    const int height;
    std::vector<float> noise;  // empty until it is drawn
};

}  // namespace zandrel
