/*
 * Turns the words of a call into typed variables and makes the help from the same lists.
 * Registering an argument or option stores a function that writes to the caller's variable; `Read`
 * matches each word to an entry and calls that function, and `Run` adds help, error messages and
 * the exit status. The variables must outlive the reading, since the functions refer to them. Each
 * is written as soon as its word is read, so a `Misuse` further on leaves the earlier ones
 * changed.
 */
#include "core/CommandLine.h"

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <filesystem>
#include <system_error>

#include "core/Format.h"
#include "core/Text.h"

namespace zandrel {
namespace {

constexpr std::size_t LINE_LENGTH = 100;

bool IsOption(std::string_view word) {
    return word.size() > 1 && word.front() == '-';
}

bool AsksForHelp(const std::string& word) {
    return word == "--help" || word == "-h";
}

/// The text broken into lines, of which all but the first are moved to the column.
std::string Wrap(std::string_view text, std::size_t column) {
    std::string wrapped;
    std::size_t length = column;
    for (const std::string_view word : Split(text, ' ')) {
        // The 1 is for the space. At length 95 a word of four letters still fits, 95 + 1 + 4 =
        // 100, while one of five starts a new line. The first word stays where it is, however
        // long.
        if (!wrapped.empty() && length + 1 + word.size() > LINE_LENGTH) {
            wrapped += '\n' + std::string(column, ' ');
            length = column;
        } else if (!wrapped.empty()) {
            wrapped += ' ';
            ++length;
        }
        wrapped += word;
        length += word.size();
    }
    return wrapped;
}

std::string WithDefault(const std::string& help, const std::string& usual) {
    return usual.empty() ? help : Format("{0} (default {1})", help, usual);
}

int ReadNumber(const std::string& name, const std::string& value, int lowest, int highest) {
    const auto number = ParseNumber<int>(value);
    if (number && *number >= lowest && *number <= highest) return *number;
    throw Misuse(Format("{0} takes a whole number from {1} to {2}, not \"{3}\"", name, lowest, highest, value));
}

/// What went wrong, in words for people.
std::string Explain(const std::exception& error) {
    const auto* fileError = dynamic_cast<const std::filesystem::filesystem_error*>(&error);
    if (!fileError) return error.what();
    return Format("Cannot use {0}: {1}", fileError->path1().string(), fileError->code().message());
}

}  // namespace

void CommandLine::Argument(const std::string& name, std::string& target, const std::string& help) {
    arguments.push_back({name, {}, help, [&target](const std::string& word) { target = word; }});
}

void CommandLine::Flag(const std::string& name, bool& target, const std::string& help) {
    options.push_back({name, {}, help, [&target](const std::string&) { target = true; }});
}

void CommandLine::Text(const std::string& name, const std::string& kind, std::string& target, const std::string& help) {
    options.push_back({name, kind, WithDefault(help, target), [&target](const std::string& value) { target = value; }});
}

void CommandLine::Number(const std::string& name, int& target, int lowest, int highest, const std::string& help) {
    const std::string range = Format("{0}, from {1} to {2}", help, lowest, highest);
    // A variable that starts below the range, say at 0 where the lowest is 1, is shown without a
    // default.
    const std::string usual = target < lowest ? "" : std::to_string(target);
    options.push_back({name, "N", WithDefault(range, usual),
                       [=, &target](const std::string& value) { target = ReadNumber(name, value, lowest, highest); }});
}

void CommandLine::OptionalNumber(const std::string& name, int& target, int usual, int highest,
                                 const std::string& help) {
    options.push_back({name, "[N]", help, [=, &target](const std::string& value) {
                           // A written number has to lie from 1 to `highest`, but `usual` is taken
                           // unchecked and may lie outside.
                           target = value.empty() ? usual : ReadNumber(name, value, 1, highest);
                       }});
}

void CommandLine::Choice(const std::string& name, const std::string& kind, std::string& target,
                         const std::vector<std::string>& choices, const std::string& help) {
    const std::string known = Format("{0}", fmt::join(choices, ", "));
    const std::string whole = Format("{0}: {1}", help, known);
    // The name and the choices are copied into the function, since the parameters may be gone by
    // the time `Read` calls it; only the target is kept by reference.
    options.push_back({name, kind, WithDefault(whole, target), [=, &target](const std::string& value) {
                           if (std::find(choices.begin(), choices.end(), value) == choices.end())
                               throw Misuse(Format("{0} takes one of {1}, not \"{2}\"", name, known, value));
                           target = value;
                       }});
}

int CommandLine::Run(int count, const char* const* words, const std::function<void()>& job) const {
    const std::string program = programCall.substr(0, programCall.find(' '));
    // Leaves out the program's own name; the minimum keeps the range valid when `count` is 0 and
    // there is no name either.
    const std::vector<std::string> given(words + std::min(count, 1), words + count);
    try {
        // Looked for before `Read`, so that the help comes even when a needed argument is missing
        // or another word is wrong.
        if (std::any_of(given.begin(), given.end(), AsksForHelp)) {
            Print(Help());
        } else {
            Read(given);
            job();
        }
        return SUCCESS;
    } catch (const Misuse& misuse) {
        // This handler has to stand before the general one, which would catch a `Misuse` as well
        // and return `FAILURE`.
        std::fputs(Format("{0}: {1}; {0} --help tells more\n", program, misuse.what()).c_str(), stderr);
        return MISUSE;
    } catch (const std::exception& error) {
        std::fputs(Format("{0}: {1}\n", program, Explain(error)).c_str(), stderr);
        return FAILURE;
    }
}

void CommandLine::Read(std::vector<std::string> words) const {
    const std::vector<std::string_view> call = Split(programCall, ' ');
    // The program's own name is not among the words, hence the 1. For "zandrel-server simulate"
    // the call has two parts, so there must be at least one word and the first must be "simulate";
    // the loop below then starts at place 1.
    if (words.size() + 1 < call.size() || !std::equal(call.begin() + 1, call.end(), words.begin()))
        throw Misuse(Format("The call begins with \"{0}\"", programCall));

    std::size_t numArguments = 0;
    for (std::size_t place = call.size() - 1; place < words.size(); ++place) {
        const std::string word = words[place];
        if (!IsOption(word)) {
            if (numArguments == arguments.size()) throw Misuse(Format("There is no use for \"{0}\"", word));
            arguments[numArguments++].take(word);
            continue;
        }
        const std::size_t equals = word.find('=');
        const Option& option = Find(word.substr(0, equals));
        std::string value;
        if (equals != std::string::npos) {
            value = word.substr(equals + 1);
        } else if (!option.kind.empty() && place + 1 < words.size() && !words[place + 1].starts_with("--")) {
            // Only two dashes keep the next word from being the value, so a number such as -5 can
            // follow its option. A value that itself begins with two dashes has to be joined with
            // "=". An optional value takes the next word just the same.
            value = words[++place];
        }
        if (option.kind.empty() && equals != std::string::npos) throw Misuse(option.name + " takes no value");
        const bool needsValue = !option.kind.empty() && !option.kind.starts_with('[');
        if (needsValue && value.empty()) throw Misuse(Format("{0} needs a value", option.name));
        option.take(value);
    }
    // Only the first argument left unfilled is looked at, so those in brackets have to be
    // registered after all that are needed.
    const bool isWhole = numArguments == arguments.size() || arguments[numArguments].name.starts_with('[');
    if (!isWhole) throw Misuse(Format("{0} is missing", arguments[numArguments].name));
}

const CommandLine::Option& CommandLine::Find(const std::string& name) const {
    const auto found =
        std::find_if(options.begin(), options.end(), [&](const Option& option) { return option.name == name; });
    if (found == options.end()) throw Misuse(Format("There is no option {0}", name));
    return *found;
}

std::string CommandLine::Help() const {
    std::string text = "Usage: " + programCall + (options.empty() ? "" : " [OPTION…]");
    for (const Option& argument : arguments)
        text += " " + argument.name;
    text += "\n\n" + Wrap(programPurpose, 0) + "\n\n";

    std::vector<std::pair<std::string, std::string>> rows;
    for (const Option& argument : arguments)
        rows.emplace_back(argument.name, argument.help);
    for (const Option& option : options)
        rows.emplace_back(option.name + (option.kind.empty() ? "" : " " + option.kind), option.help);
    rows.emplace_back("--help", "prints this");

    std::size_t width = 0;
    for (const auto& [name, help] : rows)
        width = std::max(width, name.size());
    for (const auto& [name, help] : rows)
        text += Format("  {0:<{1}}  {2}\n", name, width, Wrap(help, width + 4));
    return text;
}

void Print(std::string_view text) {
    errno = 0;
    std::fwrite(text.data(), 1, text.size(), stdout);
    // Text may wait in the buffer, so a full disk may show only at the flush; `ferror` also tells
    // of a failure in `fwrite` itself.
    if (std::fflush(stdout) != 0 || std::ferror(stdout) != 0)
        throw std::runtime_error("Cannot write the output: " + std::generic_category().message(errno));
}

}  // namespace zandrel
