/*
 * Plays a match in developer mode and commands it through the console. The fixture catches the
 * listener that the console gives to the log, and Type passes on to it what the client's logger
 * has gained, so that answers to a command appear in the console.
 */
#include "Journey.h"
#include "client/developer/DeveloperMode.h"

namespace zandrel {
namespace {

struct DeveloperJourney : Journey {
    DeveloperJourney() {
        auto& mode = client.scene.System<DeveloperMode>();
        mode.isOn = true;
        mode.hearLog = [this](ProgramLog::Listener listener) {
            hear = std::move(listener);
            return nullptr;
        };
        // The client that Journey started knows nothing of the mode, so it is replaced by one
        // started after the settings above.
        client.hub->object.DestroyNow();
        client.hub = &StartClient(client.scene, client.services);
        Run(0.1);
    }
    /// Into the open console, which hears what the log says to it.
    void Type(std::string_view line) {
        // Only what is logged from here on is passed to the console.
        const std::size_t before = client.logger.Text().size();
        for (const char letter : line)
            client.scene.input.Add({.kind = InputEvent::Kind::TEXT, .text = std::string(1, letter)});
        Run(0.1);
        Press(Key::RETURN);
        const std::string all = client.logger.Text().substr(before);
        for (std::size_t begin = 0; begin < all.size();) {
            const std::size_t end = all.find('\n', begin);
            // The first letter of a line gives its level and the text follows the first space: "E
            // bad delay" becomes ERROR with "bad delay".
            const std::size_t text = all.find(' ', begin) + 1;
            const LogLevel level = all[begin] == 'W'   ? LogLevel::WARN
                                   : all[begin] == 'E' ? LogLevel::ERROR
                                                       : LogLevel::INFO;
            hear({level, std::string_view(all).substr(text, end - text), {}});
            begin = end + 1;
        }
        Run(0.1);
    }

    ProgramLog::Listener hear;
};

TEST_F(DeveloperJourney, AMatchIsCommandedFromTheConsole) {
    EXPECT_TRUE(Sees("DEVELOPER"));
    Press(Key::BACK_QUOTE);
    Run(0.2);
    TakePicture("console-home");
    Press(Key::BACK_QUOTE);
    Click("Play");
    Run(5);
    Press(Key::F10);
    Press(Key::BACK_QUOTE);
    Type("QuickPlayDefault");
    Run(20);
    // The delay "fast" is wrong on purpose, and its complaint is looked for below.
    for (const char* line :
         {"ToggleDebugShapes", "ToggleServerShapes", "ToggleDebugPlayerNetworkGraphics", "TogglePhotonStatsGUI",
          "GetConfigurationVersion", "SetTerrainSkin SNOW", "SetAttackDelay fast", "ThrowTestException"})
        Type(line);
    // Without Return the command stays unfinished, and the console suggests those that begin with
    // it.
    client.scene.input.Add({.kind = InputEvent::Kind::TEXT, .text = "Set"});
    Run(2);
    TakePictureInEachShape("console");
    EXPECT_TRUE(Sees("SetAttackDelay: delay must be a number, not \"fast\""));
    EXPECT_TRUE(Sees("SetAbilityQueueLength"));
    Press(Key::BACK_QUOTE);
    Run(1);
    TakePicture("overlays");
}

}  // namespace
}  // namespace zandrel
