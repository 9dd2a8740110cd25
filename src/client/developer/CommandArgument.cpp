/*
 * Matches a typed word against an argument's choices without regard to case, and words the Misuse
 * for what does not fit.
 */
#include "client/developer/CommandArgument.h"

#include "core/Format.h"

namespace zandrel {

// The place counts into `choices`, and ReadArgument turns it back into a value, so the order there
// must stay as DescribeArgument made it.
std::size_t CommandArgument::Choose(std::string_view typed) const {
    const std::string wanted = FoldCase(typed);
    for (std::size_t place = 0; place < choices.size(); ++place) {
        if (FoldCase(choices[place]) == wanted) return place;
    }
    Refuse(typed);
}

void CommandArgument::Refuse(std::string_view typed) const {
    // Of thirteen choices, twelve are named and dots stand for the last.
    constexpr std::size_t MOST_LISTED = 12;
    std::string wanted = kind == "int" ? "a whole number" : "a number";
    if (!choices.empty()) {
        wanted = "one of";
        for (std::size_t place = 0; place < std::min(choices.size(), MOST_LISTED); ++place)
            wanted += " " + choices[place];
        if (choices.size() > MOST_LISTED) wanted += " …";
    }
    throw Misuse(Format("{0} must be {1}, not \"{2}\"", name, wanted, typed));
}

}  // namespace zandrel
