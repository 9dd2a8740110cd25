#pragma once

#include <cstddef>
#include <memory>
#include <string_view>
#include <vector>

namespace zandrel {

/// Which form of a word follows a number in one language: "1 match" but "2 matches", and in Russian there are three.
class CountedForms {
public:
    /// By the English name of the language, such as "Russian". An unknown one counts like English.
    explicit CountedForms(std::string_view language);

    std::size_t Number() const { return number; }
    /// The forms are ordered as they follow 1, 2 and 5.
    std::size_t IndexFor(int count) const;

private:
    struct Rules;
    std::shared_ptr<const Rules> rules;
    std::size_t number = 1;
};

/// What stands between the braces of a text: the name of a value, as in {count}, or the forms of a word that the value
/// chooses from, as in {count:match|matches}.
struct TextToken {
    explicit TextToken(std::string_view inBraces);

    /// The form that follows the number; whatever it has besides digits parts them into groups.
    std::string_view FormFor(std::string_view number, const CountedForms& language) const;

    std::string_view name;
    std::vector<std::string_view> forms;
};

}  // namespace zandrel
