#pragma once

#include <memory>
#include <string>
#include <string_view>

struct pcre2_real_code_8;

namespace zandrel {

/// A regular expression for what people write, in any script and in capital or small letters. Where several
/// alternatives fit, the first of them counts, not the longest.
class TextPattern {
public:
    /// Throws a `std::runtime_error` for what is no expression.
    explicit TextPattern(const std::string& expression);
    /// Fits whatever one of the lines does. Empty lines count for nothing, and without any line it fits nothing.
    static TextPattern FromLines(std::string_view lines);

    /// With every place that fits replaced. Bytes that are no text are repaired first.
    std::string Replace(std::string_view text, const std::string& replacement) const;
    bool IsIn(std::string_view text) const;

private:
    std::shared_ptr<const pcre2_real_code_8> code;
};

/// Without signs that nobody sees, but that part a word or turn it around, and without heaps of accents, which would
/// reach into other lines. Emojis and the scripts that need such signs keep them.
std::string WithoutHiddenSigns(std::string_view text);

}  // namespace zandrel
