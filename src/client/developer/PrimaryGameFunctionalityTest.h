#pragma once

#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "client/developer/RestlessPlayer.h"
#include "client/metagame/ModeInformation.h"
#include "core/LoggerBase.h"
#include "core/Random.h"
#include "core/Routine.h"
#include "core/Signal.h"
#include "engine/scene/Scene.h"

namespace zandrel {

class GameManager;
enum class OverlayState;
struct ClientServices;

/// The game plays itself, to show that all of it works: `scene.System<PrimaryGameFunctionalityTest>()`. It begins the
/// client, signs in, looks into the screens of the lobby and plays a match, by what the buttons do. Whoever runs it
/// lets the frames go by and asks how far it has come.
class PrimaryGameFunctionalityTest {
public:
    struct TestAccount {
        std::string email;
        std::string password;
    };
    enum class State { RUNNING, PASSED, FAILED };

    explicit PrimaryGameFunctionalityTest(Scene& owner);

    /// One of them is drawn for each sign-in.
    std::vector<TestAccount> accounts;
    /// Of a backend that does not know them yet.
    bool makesAccounts = false;
    /// Matches are played until they are over. Otherwise they are lost after 15 seconds.
    bool playsToTheEnd = false;
    /// So long whatever there is at home is touched before each match.
    double secondsOfWandering = 0;

    /// So many times one after the other. Each plays its match in another of the modes that the lobby offers.
    void Start(ClientServices& clientServices, int times);
    bool IsRunning() const { return state == State::RUNNING; }
    State GetState() const { return state; }
    /// The check that did not hold. The run ended with it.
    const std::string& Failure() const { return failure; }
    /// Whether a warning that is being written tells of a fault of the game, and not of this run or what it has done.
    bool IsFault(std::string_view warning) const;

    /// The mode as it is stored, such as "ROYALE_MODE:2:", and the map, when the player is home again.
    Signal<const std::string&, const std::string&> MatchPlayed;

private:
    Routine Run(int times);
    Routine MakeTestAccounts();

    // In their order.
    Routine LoadMainSceneTest();
    Routine RestartTest();
    Routine ChestTest();
    Routine ShopUITest();
    Routine SocialUITest();
    Routine GuardiansAbilitiesTest();
    Routine GameplayTest(int number);

    Routine LoadMainScene();
    Routine SignIntoTestAccount();
    Routine FindLobby();
    Routine CloseDialogs();
    Routine GoHome();
    Routine TestChest();
    Routine TestDetailView();
    Routine JoinMatch();
    Routine PlayMatch();
    Routine LeaveMatch();
    void LoseGame();

    /// Waits until another routine has ended; for good when that one fails.
    RoutineWait Do(Routine routine);
    /// `co_await Fail("…")` ends the run.
    RoutineWait Fail(const std::string& message);
    template <class... Args>
    void Report(LogText<std::type_identity_t<Args>...> text, Args&&... args) {
        isReporting = true;
        scene.logger.Warn(text, std::forward<Args>(args)...);
        isReporting = false;
    }

    GameManager& Hub() const;
    /// What the client still lacks before somebody can use it; empty for nothing.
    std::string MissingPiece() const;
    bool IsOpen(OverlayState panel) const;
    /// The button that says this in the player's language. False when none can be pressed.
    bool Press(std::string_view textId) const;
    std::vector<ModeInformation> OfferedModes() const;

    Scene& scene;
    ClientServices* services = nullptr;
    Random chance;
    RestlessPlayer player;
    State state = State::PASSED;
    std::string failure;
    bool isReporting = false;
    std::vector<RoutineHandle> routines;
};

}  // namespace zandrel
