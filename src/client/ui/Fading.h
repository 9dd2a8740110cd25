#pragma once

#include <cmath>

namespace zandrel {

/// The opacity of something that comes and goes softly. It costs a frame nothing but a few sums.
class Fading {
public:
    /// From nothing to all, and back.
    float secondsIn = 0.5F;
    float secondsOut = 0.5F;
    /// It stays for so long when it is not wanted any more.
    float secondsToStay = 0;

    /// Once a frame; `now` is the scene's time.
    float Follow(bool isWanted, double now) {
        if (isWanted != wanted) {
            wanted = isWanted;
            const float way = std::abs((wanted ? 1 : 0) - alpha);
            begin = now + (wanted ? 0 : secondsToStay);
            end = begin + way * (wanted ? secondsIn : secondsOut);
        }
        const float goal = wanted ? 1 : 0;
        if (now >= end) {
            alpha = goal;
        } else if (now > begin) {
            alpha += (goal - alpha) * static_cast<float>((now - begin) / (end - begin));
        }
        return alpha;
    }
    /// Nothing of it is left at once.
    void Reset() {
        wanted = false;
        alpha = 0;
        begin = end = 0;
    }

private:
    bool wanted = false;
    float alpha = 0;
    double begin = 0;
    double end = 0;
};

}  // namespace zandrel
