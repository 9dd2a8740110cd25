/*
 * Turns enum values into text by way of protobuf's descriptors. NameOf takes the declared name,
 * cuts off the type's name and changes the case; Declared stops at the first step.
 */
#include "schema/Names.h"

#include <cctype>
#include <google/protobuf/descriptor.h>

namespace zandrel {

namespace {

bool IsDigit(char letter) {
    return std::isdigit(static_cast<unsigned char>(letter));
}
char Lower(char letter) {
    return static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
}

// Compares without regard to case or underscores: COUNTER_TYPE_NONE with CounterType gives NONE.
// Unless an underscore and at least one more letter follow, the name stays whole.
std::string_view WithoutTypeName(std::string_view name, std::string_view type) {
    std::size_t at = 0;
    for (const char letter : type) {
        if (at < name.size() && name[at] == '_') ++at;
        if (at == name.size() || Lower(name[at++]) != Lower(letter)) return name;
    }
    return at + 1 < name.size() && name[at] == '_' ? name.substr(at + 1) : name;
}

}  // namespace

std::string Declared(const google::protobuf::EnumDescriptor& type, int value) {
    const auto* declared = type.FindValueByNumber(value);
    return declared ? declared->name() : std::to_string(value);
}

std::string ProgramName(std::string_view declaredName) {
    std::string name;
    char previous = '_';
    for (const char letter : declaredName) {
        // A letter after a digit also keeps its case: BLOCKER_2X1 gives Blocker2X1.
        const bool isCapital = previous == '_' || IsDigit(previous);
        previous = letter;
        if (letter != '_') name += isCapital ? letter : Lower(letter);
    }
    return name;
}

std::string NameOf(const google::protobuf::EnumDescriptor& type, int value) {
    return ProgramName(WithoutTypeName(Declared(type, value), type.name()));
}

std::string NameOf(NetworkGameMode mode) {
    return Declared(mode);
}
std::string NameOf(NetworkGameState state) {
    return Declared(state);
}

}  // namespace zandrel
