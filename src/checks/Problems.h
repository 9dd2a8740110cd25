#pragma once

#include <string>
#include <vector>

namespace zandrel {

/// A line of a source file; line 0 means the file as a whole.
struct Place {
    std::string file;
    int line = 0;

    std::string ToString() const;
    auto operator<=>(const Place&) const = default;
};

/// What is wrong with the content, gathered so that one run shows all of it.
class Problems {
public:
    void Add(Place place, std::string text) { list.emplace_back(std::move(place), std::move(text)); }
    bool Empty() const { return list.empty(); }

    /// One line each, "file:line: text", in the order of files and lines.
    std::vector<std::string> Lines() const;

private:
    std::vector<std::pair<Place, std::string>> list;
};

}  // namespace zandrel
