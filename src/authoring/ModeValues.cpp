/*
 * Finds mistakes in the values of game modes by letting the game data of a match apply them. Match
 * is a game manager with little behind it but the configuration: its match times stay 0, and it
 * has no castle templates or resource files to give. It feeds each file line by line to the game
 * data, and what is logged meanwhile as a warning or worse becomes a problem at that line. The
 * logger's place ties the two together, so it is set before a line is applied.
 */
#include "authoring/ModeValues.h"

#include <algorithm>
#include <filesystem>

#include "Configuration.pb.h"

#include "checks/Problems.h"
#include "core/Clock.h"
#include "core/LoggerBase.h"
#include "core/Text.h"
#include "protocol/CastleTemplate.h"
#include "rules/configuration/GameData.h"
#include "rules/match/IGameManager.h"
#include "rules/match/IPlatformObjectManager.h"
#include "rules/match/SharedGameManager.h"
#include "schema/ProtobufJson.h"

namespace zandrel {
namespace {

/// What a match says of a line is wrong with it.
class LineLogger final : public LoggerBase {
public:
    explicit LineLogger(Problems& found) : problems(found) {}
    bool ShouldLog(std::string_view, LogLevel level) const override {
        return level >= LogLevel::WARN && place.line > 0;
    }

    Place place;

protected:
    void Log(std::string_view message, LogLevel) override {
        // Only the first line of a message is kept. Without a line break find returns npos, and
        // substr takes the whole.
        problems.Add(place, std::string(message.substr(0, message.find('\n'))));
    }

private:
    Problems& problems;
};

/// A match that never begins.
class Match final : public IGameManager, private IPlatformObjectManager {
public:
    Match(const ::Configuration::Configuration& configuration, Problems& problems)
        : bytes(DeterministicBytes(configuration)), logger(problems) {}

    void Read(const std::string& file, const std::string& text) {
        // Each file starts from a reset state, so that the values of one do not carry over into
        // the next. The logger has no line at this point and stays silent.
        shared.gameData->ResetState();
        logger.place = {file, 0};
        for (const std::string_view line : Split(text, '\n')) {
            ++logger.place.line;
            shared.gameData->ApplyPatchToSession(line);
        }
        logger.place = {};
    }

private:
    LoggerBase& Log() const override { return logger; }
    const char* GetName() const override { return "Content"; }
    float GetServerTime() const override { return 0; }
    float GetLocalTime() const override { return 0; }
    const Clock& GetClock() const override { return clock; }
    IPlatformObjectManager& GetObjectManager() override { return *this; }
    bool IsObjectOpaque(std::uint16_t) const override { return false; }
    void SendMeasureTimeEvent(const MeasureTimeEvent&, std::uint16_t) override {}
    std::unique_ptr<CastleTemplate> LoadCastleTemplate(const std::string&) override { return nullptr; }
    std::optional<std::string> LoadResourceTextFile(const std::string&) override { return std::nullopt; }
    std::optional<std::string> LoadResourceBytesFile(const std::string&) override { return std::nullopt; }
    std::optional<std::string> GetConfigurationBytes() override { return bytes; }
    std::uint16_t CreateServerBuildableObject(CreateObjectEvent&) override { return 0; }

    // Members are built in the order in which they stand here. The last one receives *this while
    // it is built, so whatever it may ask for has to stay above it.
    const std::string bytes;
    mutable LineLogger logger;
    const SystemClock clock;
    SharedGameManager shared{*this};  // asks for all of them
};

// Capitals are refused first, because the conversion would hide them: red_vs_blue_mode becomes
// RED_VS_BLUE_MODE and is found, while Red_vs_blue_mode is turned down. Only whether the name
// parses matters; the value is not used.
bool IsCalledLikeAMode(const std::string& file) {
    std::string mode = std::filesystem::path(file).stem().string();
    if (std::ranges::any_of(mode, [](unsigned char letter) { return std::isupper(letter); })) return false;
    std::ranges::transform(mode, mode.begin(), [](unsigned char letter) { return std::toupper(letter); });
    NetworkGameMode known{};
    return ::NetworkGameMode::NetworkGameMode_Parse(mode, &known);
}

}  // namespace

void CheckModeValues(const ::Configuration::Configuration& configuration,
                     const std::map<std::string, std::string>& files, Problems& problems) {
    // One match serves all files, since Read resets it. A file with a wrong name is still read, so
    // its lines are checked too.
    Match match(configuration, problems);
    for (const auto& [file, text] : files) {
        if (!IsCalledLikeAMode(file)) problems.Add({file}, "the file is called like a game mode, in lower case");
        match.Read(file, text);
    }
}

}  // namespace zandrel
