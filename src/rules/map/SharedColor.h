#pragma once

namespace zandrel {

struct SharedColor {
    float r = 1;
    float g = 1;
    float b = 1;
    float a = 1;

    friend bool operator==(const SharedColor&, const SharedColor&) = default;
};

}  // namespace zandrel
