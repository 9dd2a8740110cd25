/*
 * Keeps the console's commands sorted by name, runs a typed line, and proposes how a line may go
 * on. Run looks up the first word with Find, has the remaining words counted against the command's
 * arguments and passes them to its function. Suggest matches names until the line has a blank, and
 * from then on the choices of the argument that is being typed. Run answers a bad line with
 * Misuse, Suggest with an empty or merely explaining list.
 */
#include "client/developer/CommandTable.h"

#include <algorithm>

#include "core/Format.h"

namespace zandrel {

namespace {

/// The words of a line, the last of them with all that follows when there are more than `most`.
std::vector<std::string> WordsOf(std::string_view line, std::size_t most) {
    std::vector<std::string> words;
    for (line = Trim(line); !line.empty();) {
        // With `most` 0 the comparison never holds, and every word ends at its blank. With `most`
        // 2, "Say good game" becomes "Say" and "good game".
        const std::size_t end = words.size() + 1 == most ? line.size() : std::min(line.find(' '), line.size());
        words.emplace_back(line.substr(0, end));
        line = Trim(line.substr(end));
    }
    return words;
}

/// 0 for what begins with the part, 1 for what has it inside, 2 for the rest.
int DistanceFrom(std::string_view name, const std::string& foldedPart) {
    const std::size_t place = FoldCase(name).find(foldedPart);
    return place == 0 ? 0 : place == std::string::npos ? 2 : 1;
}

// Two passes put the names that begin with the part first and keep the order of `items` within
// each pass. An empty part is found at place 0 of any name, so everything matches. The pointers
// lead into `items` and hold only until that vector changes.
template <class Item, class NameOfItem>
std::vector<const Item*> Matching(const std::vector<Item>& items, std::string_view part, NameOfItem nameOf) {
    const std::string wanted = FoldCase(part);
    std::vector<const Item*> found;
    for (const int distance : {0, 1}) {
        for (const Item& item : items) {
            if (DistanceFrom(nameOf(item), wanted) == distance) found.push_back(&item);
        }
    }
    return found;
}

std::string ArgumentsOf(const CommandTable::Command& command) {
    std::string all;
    for (const CommandArgument& argument : command.arguments)
        all += (all.empty() ? "" : ", ") + argument.name + ": " + argument.kind;
    return all;
}

}  // namespace

std::string CommandTable::Command::Usage() const {
    return arguments.empty() ? name : name + " " + ArgumentsOf(*this);
}

// The pointer leads into the vector, so a later Add may leave it dangling.
const CommandTable::Command* CommandTable::Find(std::string_view name) const {
    const std::string wanted = FoldCase(name);
    const auto found =
        std::ranges::find_if(commands, [&](const Command& each) { return FoldCase(each.name) == wanted; });
    return found == commands.end() ? nullptr : &*found;
}

void CommandTable::Insert(Command command) {
    // This order heeds case, while Find does not. AddWith has asked Find before, so no two names
    // differ in case alone.
    const auto place = std::ranges::upper_bound(commands, command.name, {}, &Command::name);
    commands.insert(place, std::move(command));
}

void CommandTable::Run(std::string_view line) const {
    // This first cut serves to find the command, whose arguments then decide whether the last word
    // may hold blanks.
    std::vector<std::string> words = WordsOf(line, 0);
    if (words.empty()) return;
    const Command* command = Find(words.front());
    if (!command) {
        const auto similar = Suggest(words.front());
        const std::string hint = similar.empty() ? "" : Format(" Did you mean {0}?", similar.front().word);
        throw Misuse(Format("There is no command \"{0}\".{1}", words.front(), hint));
    }
    const std::size_t number = command->arguments.size();
    const bool endsWithText = number > 0 && command->arguments.back().kind == "string";
    // "SetPlayerPref title two words" belongs to a command with two arguments, so `most` is 3 and
    // the value arrives as "two words".
    if (endsWithText) words = WordsOf(line, number + 1);
    words.erase(words.begin());
    if (words.size() != number) {
        const std::string wanted = number == 0 ? "it takes no arguments" : "it takes " + ArgumentsOf(*command);
        throw Misuse(Format("{0}: {1}", command->name, wanted));
    }
    // ReadArgument knows the argument but not the command, so the command's name is put in front
    // here. Other exceptions pass through unchanged.
    try {
        command->run(words);
    } catch (const Misuse& misuse) {
        throw Misuse(Format("{0}: {1}", command->name, misuse.what()));
    }
}

std::vector<CommandTable::Suggestion> CommandTable::Suggest(std::string_view line) const {
    std::vector<Suggestion> suggestions;
    const std::size_t lastBlank = line.rfind(' ');
    if (lastBlank == std::string_view::npos) {
        for (const Command* each : Matching(commands, line, [](const Command& item) { return item.name; })) {
            // With the blank at its end, the completed line leads the next Suggest to the first
            // argument.
            const std::string end = each->arguments.empty() ? "" : " ";
            suggestions.push_back(
                {each->name, each->arguments.empty() ? each->help : ArgumentsOf(*each), each->name + end});
        }
        return suggestions;
    }
    const std::vector<std::string> before = WordsOf(line.substr(0, lastBlank), 0);
    const Command* command = before.empty() ? nullptr : Find(before.front());
    if (!command) return suggestions;
    // The name itself is no argument: "SetABConfig color " has two words before its last blank,
    // which gives place 1, the value.
    const std::size_t place = before.size() - 1;
    if (place >= command->arguments.size()) return {{command->name, command->help, std::string(line)}};
    const CommandArgument& argument = command->arguments[place];
    const std::string kept(line.substr(0, lastBlank + 1));
    const std::string end = place + 1 < command->arguments.size() ? " " : "";
    for (const std::string* each : Matching(argument.choices, line.substr(lastBlank + 1), std::identity()))
        suggestions.push_back({*each, argument.name, kept + *each + end});
    // With nothing to choose from, the entry tells what is expected. Its line is the typed one, so
    // completing it changes nothing.
    if (argument.choices.empty())
        suggestions.push_back({argument.name + ": " + argument.kind, command->help, std::string(line)});
    return suggestions;
}

}  // namespace zandrel
