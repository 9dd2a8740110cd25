#pragma once

#include <cstdint>
#include <string>

namespace zandrel {

enum class CharAlignment { LEFT = 0, RIGHT = 1 };

/// A number in a fixed number of characters, for what changes in every frame. A number that is too long loses its last
/// digits.
class StaticString {
public:
    explicit StaticString(int size) : text(static_cast<std::size_t>(size), ' ') {}

    void Set(std::int32_t value);
    const std::string& Value() const { return text; }

    CharAlignment alignment = CharAlignment::LEFT;

private:
    std::string text;
};

}  // namespace zandrel
