#pragma once

#include <cstdint>

namespace zandrel {

class ZandrelManager;
class ZandrelObject;

/// One number for the course of a match. Two runs have the same one for as long as nothing that players could notice
/// differs between them, whatever the machine and the build.
class MatchChecksum {
public:
    /// Takes in the state as it is now.
    void Add(const ZandrelManager& match);
    std::uint32_t Value() const { return value; }

private:
    void Add(const ZandrelObject& object);
    template <class Number>
    void AddNumber(Number number);

    std::uint32_t value = 2166136261;  // the start of the Fowler-Noll-Vo hash
};

}  // namespace zandrel
