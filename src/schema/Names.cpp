#include "schema/Names.h"

#include <cctype>

namespace zandrel {

std::string ProgramName(std::string_view protoName) {
    std::string name;
    char previous = '_';
    for (const char letter : protoName) {
        const bool isCapital = previous == '_' || std::isdigit(static_cast<unsigned char>(previous));
        previous = letter;
        if (letter == '_') continue;
        name += isCapital ? letter : static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
    }
    return name;
}

namespace {

template <class Value>
std::string OrDigits(const std::string& declared, Value value) {
    return declared.empty() ? std::to_string(static_cast<int>(value)) : declared;
}

template <class Value>
std::string ProgramNameOrDigits(const std::string& declared, Value value) {
    return OrDigits(ProgramName(declared), value);
}

}  // namespace

std::string NameOf(ObjectType type) {
    return ProgramNameOrDigits(::ObjectType::ObjectType_Name(type), type);
}
std::string NameOf(AbilityType type) {
    return ProgramNameOrDigits(::AbilityType::AbilityType_Name(type), type);
}
std::string NameOf(StatisticType type) {
    return ProgramNameOrDigits(::Statistics::StatisticType_Name(type), type);
}
std::string NameOf(StatusEffectType type) {
    return ProgramNameOrDigits(::StatusEffectType::StatusEffectType_Name(type), type);
}
std::string NameOf(MetaID id) {
    return ProgramNameOrDigits(::MetaID::MetaID_Name(id), id);
}
std::string NameOf(RarityType rarity) {
    return ProgramNameOrDigits(::RarityType::RarityType_Name(rarity), rarity);
}
std::string NameOf(NetworkGameMode mode) {
    return OrDigits(::NetworkGameMode::NetworkGameMode_Name(mode), mode);
}
std::string NameOf(NetworkGameState state) {
    return OrDigits(::NetworkGameState::NetworkGameState_Name(state), state);
}

}  // namespace zandrel
