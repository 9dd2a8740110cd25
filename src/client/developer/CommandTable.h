#pragma once

#include <functional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "client/developer/CommandArgument.h"

namespace zandrel {

/// All that the console can do. A command is one row:
///
///     commands.Add("SetTeamSize", {"newValue"}, "How many play together next.", [&hub](int size) {
///         hub.lobbyUIManager->FollowMode({hub.desiredRoomMode, size, hub.desiredStageId});
///     });
///
/// What the function takes decides how its arguments are written. The last one may hold blanks when it is a text.
class CommandTable {
public:
    struct Command {
        std::string name;
        std::string help;
        std::vector<CommandArgument> arguments;
        std::function<void(const std::vector<std::string>&)> run;

        /// Such as "SetBots numBots: int".
        std::string Usage() const;
    };

    template <class Action>
    void Add(std::string name, std::vector<std::string> argumentNames, std::string help, Action action) {
        AddTyped(std::move(name), std::move(argumentNames), std::move(help), std::function(std::move(action)));
    }

    /// Throws `Misuse` when it is no command with its arguments, and whatever the command itself throws.
    void Run(std::string_view line) const;

    /// What may stand at the end of a line that is being typed.
    struct Suggestion {
        std::string word;
        std::string detail;
        std::string line;  // as it is with the word
    };
    /// Those that begin with what was typed come first, then those that have it inside.
    std::vector<Suggestion> Suggest(std::string_view line) const;

    const std::vector<Command>& Commands() const { return commands; }
    const Command* Find(std::string_view name) const;

private:
    template <class... Args>
    void AddTyped(std::string name, std::vector<std::string> argumentNames, std::string help,
                  std::function<void(Args...)> action) {
        AddWith(std::index_sequence_for<Args...>(), std::move(name), std::move(argumentNames), std::move(help),
                std::move(action));
    }
    template <std::size_t... Places, class... Args>
    void AddWith(std::index_sequence<Places...>, std::string name, std::vector<std::string> argumentNames,
                 std::string help, std::function<void(Args...)> action) {
        if (argumentNames.size() != sizeof...(Args) || Find(name)) throw std::logic_error("CommandTable: " + name);
        std::vector<CommandArgument> arguments{
            DescribeArgument<std::remove_cvref_t<Args>>(std::move(argumentNames[Places]))...};
        auto run = [action = std::move(action), arguments]([[maybe_unused]] const std::vector<std::string>& words) {
            action(ReadArgument<std::remove_cvref_t<Args>>(arguments[Places], words[Places])...);
        };
        Insert({std::move(name), std::move(help), std::move(arguments), std::move(run)});
    }
    void Insert(Command command);

    std::vector<Command> commands;  // by their names
};

}  // namespace zandrel
