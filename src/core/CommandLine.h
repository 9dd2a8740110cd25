#pragma once

#include <functional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace zandrel {

/// The program was called in a way that makes no sense. The text says what it takes instead.
struct Misuse : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// Reads the words that a program was started with into variables, whose values until then are the defaults. The help
/// is made from the same list.
class CommandLine {
public:
    static constexpr int SUCCESS = 0;
    static constexpr int FAILURE = 1;
    static constexpr int MISUSE = 2;

    /// Further words of the call, as in "zandrel-server simulate", must be given as they stand.
    CommandLine(std::string_view call, std::string_view purpose) : programCall(call), programPurpose(purpose) {}

    /// A word that is always needed, unless its name stands in brackets. Several come in this order.
    void Argument(const std::string& name, std::string& target, const std::string& help);
    void Flag(const std::string& name, bool& target, const std::string& help);
    void Text(const std::string& name, const std::string& kind, std::string& target, const std::string& help);
    void Number(const std::string& name, int& target, int lowest, int highest, const std::string& help);
    /// The value may be left out, and is then `usual`.
    void OptionalNumber(const std::string& name, int& target, int usual, int highest, const std::string& help);
    void Choice(const std::string& name, const std::string& kind, std::string& target,
                const std::vector<std::string>& choices, const std::string& help);

    /// The whole of a `main`: reads the words and does the job, or prints the help where it is asked for. Whatever
    /// fails is told on the standard error stream. Returns the program's exit status.
    int Run(int count, const char* const* words, const std::function<void()>& job) const;

    /// Throws `Misuse`.
    void Read(std::vector<std::string> words) const;
    std::string Help() const;

private:
    struct Option {
        std::string name;
        std::string kind;  // of the value that follows; empty where none does, in brackets where it may be left out
        std::string help;
        std::function<void(const std::string&)> take;
    };

    const Option& Find(const std::string& name) const;

    std::string programCall;
    std::string programPurpose;
    std::vector<Option> arguments;
    std::vector<Option> options;
};

/// Writes to the standard output at once, so that whoever reads along is up to date. Throws when it cannot.
void Print(std::string_view text);

}  // namespace zandrel
