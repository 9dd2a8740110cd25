/*
 * Plays through the screens of the running game by itself and notes whether it got to the end.
 * Start hands Run to the scene as a routine, and Run awaits one test after another through Do,
 * which keeps a handle on each. The tests bring up the main scene if needed, press buttons found
 * by type or by their translated words, and look at which panel has opened. A step that cannot go
 * on awaits Fail, which stops all kept routines, so that Run never reaches the line that marks it
 * as passed.
 */
#include "client/developer/PrimaryGameFunctionalityTest.h"

#include <algorithm>

#include "Configuration.pb.h"

#include "accounts/DrovanBackendService.h"
#include "accounts/FirebaseManager.h"
#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/collection/CharacterCardUI_NEW.h"
#include "client/lobby/ChestButtonUI_NEW.h"
#include "client/lobby/LobbyUIController_NEW.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/people/AllianceManager.h"
#include "client/people/People.h"
#include "client/rewards/OpenChestUI_NEW.h"
#include "client/startup/ClientConfigManager.h"
#include "client/startup/StartupManager.h"
#include "client/ui/Closeable.h"
#include "client/ui/DialogManager.h"
#include "client/ui/UIManager.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "system/Secure.h"

namespace zandrel {

namespace {

/// None when there is none.
template <class T>
T* FindIn(const Scene& scene, SceneObject::Finding finding = SceneObject::Finding::ACTIVE) {
    // The roots are searched in their order and the first find wins. Unless told otherwise, things
    // that are switched off are passed over.
    for (const auto& root : scene.Roots()) {
        if (T* found = root->FindBelow<T>(finding)) return found;
    }
    return nullptr;
}

/// The button of a larger thing, as if the player had touched that.
template <class T>
bool PressOn(const Scene& scene) {
    const T* thing = FindIn<T>(scene);
    // The word template is needed because the type of thing depends on T; without it the angle
    // bracket would be read as a comparison.
    Button* button = thing ? thing->object.template FindBelow<Button>() : nullptr;
    if (button) button->Click();
    return button;
}

/// May come when nobody waits any more.
struct Answer {
    bool isThere = false;
    std::string error;
};

}  // namespace

PrimaryGameFunctionalityTest::PrimaryGameFunctionalityTest(Scene& owner)
    : scene(owner), chance(owner.random.Bits()), player(owner, chance) {}

void PrimaryGameFunctionalityTest::Start(ClientServices& clientServices, int times) {
    // Only the address is kept, and LoadMainScene uses it later, so the services must live until
    // the run is over.
    services = &clientServices;
    state = State::RUNNING;
    failure.clear();
    // The handle of Run itself is kept as well, so that Fail can stop it along with the tests.
    routines.push_back(scene.Start(Run(times)));
}

Routine PrimaryGameFunctionalityTest::Run(int times) {
    // Comes before the accounts are made, since that already needs a game manager.
    co_await Do(LoadMainSceneTest());
    if (makesAccounts) co_await Do(MakeTestAccounts());
    for (int number = 0; number < times; ++number) {
        // The first round uses the scene loaded above. With 2 times, this line runs once, before
        // the second round; with 0, the run passes after loading.
        if (number > 0) co_await Do(LoadMainSceneTest());
        co_await Do(RestartTest());
        co_await Do(ChestTest());
        co_await Do(ShopUITest());
        co_await Do(SocialUITest());
        co_await Do(GuardiansAbilitiesTest());
        co_await Do(GameplayTest(number));
    }
    state = State::PASSED;
}

RoutineWait PrimaryGameFunctionalityTest::Do(Routine routine) {
    // Finished routines are dropped first, or the list would grow with every step. Those that wait
    // for another are still running and stay, so the whole chain from Run down to the innermost
    // step can be stopped.
    std::erase_if(routines, [](const RoutineHandle& each) { return !each.Running(); });
    return routines.emplace_back(scene.Start(std::move(routine))).operator co_await();
}

// Must be awaited. The calling routine is among those stopped here, but it is still executing and
// comes to rest only at its co_await. The lines after such a call rely on never being reached.
RoutineWait PrimaryGameFunctionalityTest::Fail(const std::string& message) {
    scene.logger.Error("PrimaryGameFunctionalityTest {0}", message);
    failure = message;
    state = State::FAILED;
    for (RoutineHandle& each : routines)
        each.Stop();
    return NextUpdate();
}

bool PrimaryGameFunctionalityTest::IsFault(std::string_view warning) const {
    // Sound games write these, too.
    constexpr std::string_view ORDINARY[] = {
        "StartupManager RestartNow(), setting restarting flag to true",
        "called when _changeGameModeAndGameState was true",
        "leaderboardScore is null",
        "too close to opponent",
        "Whoever has asked is not signed in any more",
    };
    const auto isIn = [warning](std::string_view part) { return warning.find(part) != std::string_view::npos; };
    // An entry counts wherever it stands in the warning, so text before or after it does not
    // matter. While isReporting is set, no warning is a fault.
    return !isReporting && std::ranges::none_of(ORDINARY, isIn);
}

// --- What is on the screen -------------------------------------------------------------------------------------------

GameManager& PrimaryGameFunctionalityTest::Hub() const {
    return GameManager::Of(scene);
}

bool PrimaryGameFunctionalityTest::IsOpen(OverlayState panel) const {
    return Hub().uiManager->overlayState == panel;
}

bool PrimaryGameFunctionalityTest::Press(std::string_view textId) const {
    // Buttons are found by the words the player sees, so the id is translated first and the search
    // works in whichever language is set.
    const std::string words = Translate(Hub().object, textId);
    Button* found = nullptr;
    for (const auto& root : scene.Roots()) {
        root->ForEachBelow<Button>(SceneObject::Finding::ACTIVE, [&](Button& button) {
            const Text* text = button.object.FindBelow<Text>();
            // The walk goes on after a find, so the check on found keeps the first one. A button
            // that cannot be used is passed over, and a later one with the same words may be taken
            // instead.
            if (!found && text && text->GetText() == words && button.IsUsable()) found = &button;
        });
    }
    // Clicked only after the walk, because a click can open or close screens and so change the
    // very tree being walked.
    if (found) found->Click();
    return found;
}

// --- The lobby -------------------------------------------------------------------------------------------------------

Routine PrimaryGameFunctionalityTest::LoadMainSceneTest() {
    Report("PrimaryGameFunctionalityTest load main scene start");
    co_await Do(LoadMainScene());
    co_await Seconds(10);
    Report("PrimaryGameFunctionalityTest load main scene end");
}

// An empty text means that nothing is missing. The order matters, as the later questions need the
// manager that the first one looks for. Find is used instead of Hub, because there may be no
// manager yet.
std::string PrimaryGameFunctionalityTest::MissingPiece() const {
    const GameManager* hub = GameManager::Find(scene);
    if (!hub) return "GameManager is null";
    if (!hub->backendService->IsUserDataLoaded()) return "HasServerData is false";
    if (!hub->configManager->HasConfiguration()) return "hasConfiguration is false";
    return "";
}

Routine PrimaryGameFunctionalityTest::LoadMainScene() {
    constexpr double LONGEST = 60;
    // With a manager already there, nothing is loaded, so each test can begin with this call at
    // little cost. In that case a missing piece is a failure at once and is not waited for.
    if (GameManager::Find(scene)) {
        const std::string missing = MissingPiece();
        if (!missing.empty()) co_await Fail(missing);
        co_return;
    }
    Report("LoadMainScene start");
    scene.System<StartupManager>().Start(*services);
    // Counted in the scene's time: begun at 12, the wait fails once the clock is past 72.
    const double latest = scene.time.now + LONGEST;
    while (!MissingPiece().empty()) {
        co_await NextUpdate();
        if (scene.time.now > latest) {
            co_await Fail("LoadMainScene timed out after 60s while waiting for backend and/or configuration: " +
                          MissingPiece());
        }
    }
    Report("LoadMainScene end");
}

Routine PrimaryGameFunctionalityTest::RestartTest() {
    Report("PrimaryGameFunctionalityTest Restart start");
    co_await Do(LoadMainScene());
    co_await Seconds(2);
    // What comes of the restart is not checked here. The next test begins with LoadMainScene,
    // which fails if the manager is back without its data or configuration.
    scene.System<StartupManager>().Restart(false);
    co_await Seconds(10);
    Report("PrimaryGameFunctionalityTest Restart end");
}

/// Each begins as a guest of its own.
Routine PrimaryGameFunctionalityTest::MakeTestAccounts() {
    constexpr double LONGEST = 60;
    for (std::size_t number = 0; number < accounts.size(); ++number) {
        const TestAccount& account = accounts[number];
        const std::string userName = "Tester" + std::to_string(number + 1);
        // Shared between this routine and the callback. A reply may arrive after the wait has been
        // given up, and a reference to a local variable would then point nowhere.
        const auto answer = std::make_shared<Answer>();
        const auto answered = [answer](const std::string& result, const DataWrapper& reply) {
            answer->isThere = true;
            if (result == RESULT_ERROR) answer->error = reply.AsJSONString();
        };
        const FirebaseManager::PostRegistrationInfo info{.userName = userName, .age = 30};
        Hub().firebaseManager->CreateUserWithEmail(account.email, account.password, info, answered);
        const double latest = scene.time.now + LONGEST;
        // Ends the wait for either reason; the check below tells them apart. Without an answer the
        // time has run out, and the error in the message is empty.
        const std::function<bool()> isDone = [this, answer, latest] {
            return answer->isThere || scene.time.now > latest;
        };
        co_await Until(isDone);
        if (!answer->isThere || !answer->error.empty()) {
            co_await Fail("Cannot make the account " + account.email + ": " + answer->error);
        }
        const std::function<bool()> isSettled = [this] { return Hub().backendService->IsUserDataLoaded(); };
        co_await Until(isSettled);
        // The pauses around the logout give it time to take effect. Asked too early, isSettled
        // could still be answering for the account just left, and the next one would begin from
        // the wrong user.
        co_await Seconds(5);
        Hub().backendService->LogOut();
        co_await Seconds(5);
        co_await Until(isSettled);
    }
}

Routine PrimaryGameFunctionalityTest::SignIntoTestAccount() {
    constexpr int MOST_ATTEMPTS = 3;
    constexpr double LONGEST = 60;
    Report("PrimaryGameFunctionalityTest SignIntoTestAccount start");
    co_await Seconds(2);
    // Picked once, before the loop, so that all attempts go to the same account.
    const TestAccount account = chance.Pick(accounts);
    // The backend is asked before each attempt, so somebody already signed in skips the loop, and
    // a reply alone does not count as success. Attempts 1 to 3 are made; the fourth pass fails.
    for (int attempt = 1; !Hub().backendService->IsAuthenticatedWithRegisteredAccount(); ++attempt) {
        if (attempt > MOST_ATTEMPTS) co_await Fail("Failed to sign into account after 3 attempts");
        Report("SignIntoTestAccount attempt {0}, account {1}", attempt, account.email);
        const auto answer = std::make_shared<Answer>();
        const auto answered = [this, answer](const std::string& reply) {
            answer->isThere = true;
            Report("SignIntoTestAccount response {0}", reply);
        };
        Hub().backendService->SignInWithEmail(account.email, account.password, answered);
        const double latest = scene.time.now + LONGEST;
        while (!answer->isThere) {
            co_await Seconds(2);
            // Looked at after each pause of two seconds, so running out of time may be noticed up
            // to about that much late.
            if (scene.time.now >= latest) {
                co_await Fail("SignIntoTestAccount timed out after 60s, test account: " + account.email);
            }
        }
    }
    co_await Do(CloseDialogs());
    Report("PrimaryGameFunctionalityTest SignIntoTestAccount end");
}

Routine PrimaryGameFunctionalityTest::CloseDialogs() {
    // Closing one dialog may bring up the next, so this asks again each time. The update in
    // between lets the manager take notice of the closing.
    while (Hub().dialogManager->IsDialogShowing()) {
        Report("SignIntoTestAccount dialog is showing, closing in 5s");
        co_await Seconds(5);
        Hub().dialogManager->TestCloseDialog();
        co_await NextUpdate();
    }
}

/// From wherever the hands have led.
Routine PrimaryGameFunctionalityTest::GoHome() {
    // The match is left first, then the screens of the lobby are closed, and last the dialogs,
    // which may also have come up through the first two steps.
    if (Hub().gameState != GameState::LOBBY) Hub().LeaveGame();
    Hub().lobbyUIManager->PopAllUI();
    co_await Do(CloseDialogs());
}

Routine PrimaryGameFunctionalityTest::FindLobby() {
    // Searches among inactive things too, since the lobby may exist while it is hidden. The tests
    // call this after loading, and stop here rather than press buttons that are not there.
    if (!FindIn<LobbyUIController_NEW>(scene, SceneObject::Finding::ALL)) {
        co_await Fail(
            "lobbyUI is null (LobbyUIManager will not init until after IsAuthenticatedWithRegisteredAccount)");
    }
}

// --- Its screens -----------------------------------------------------------------------------------------------------

Routine PrimaryGameFunctionalityTest::ChestTest() {
    Report("PrimaryGameFunctionalityTest open chest start");
    co_await Do(LoadMainScene());
    co_await Do(SignIntoTestAccount());
    co_await Do(FindLobby());
    // The result is not used, because a click does not prove that a chest opens. The panel is
    // asked one update later, and a chest that stays shut is reported without failing the run.
    PressOn<ChestButtonUI_NEW>(scene);
    co_await NextUpdate();
    if (IsOpen(OverlayState::OPEN_CHEST)) {
        co_await Do(TestChest());
    } else {
        Report("PrimaryGameFunctionalityTest failed to open chest (not enough keys?)");
    }
    co_await Seconds(2);
    Report("PrimaryGameFunctionalityTest open chest end");
}

/// Thing by thing, until the summary is closed.
Routine PrimaryGameFunctionalityTest::TestChest() {
    Report("OpenChestUI.TestChest start");
    while (IsOpen(OverlayState::OPEN_CHEST)) {
        co_await Seconds(2);
        // The first button that can be pressed ends the chain, so there is at most one click in
        // each pass. If none is there, a dialog may be in the way, and those are closed before the
        // next try.
        if (Press("Generic/Done") || Press("OpenChest/Next") || Press("OpenChest/Open")) continue;
        co_await Do(CloseDialogs());
    }
    Report("OpenChestUI.TestChest end");
}

Routine PrimaryGameFunctionalityTest::ShopUITest() {
    Report("PrimaryGameFunctionalityTest shop start");
    co_await Do(LoadMainScene());
    co_await Do(SignIntoTestAccount());
    co_await Do(FindLobby());
    Press("Lobby/Menu/Shop");
    co_await NextUpdate();
    if (IsOpen(OverlayState::SHOP)) {
        co_await Seconds(5);
        // Done only when the shop has really opened; otherwise this would close some other screen.
        Hub().lobbyUIManager->PopUI();
    } else {
        Report("PrimaryGameFunctionalityTest failed to open shop (not logged in?)");
    }
    co_await Seconds(2);
}

Routine PrimaryGameFunctionalityTest::SocialUITest() {
    Report("PrimaryGameFunctionalityTest social start");
    co_await Do(LoadMainScene());
    co_await Do(SignIntoTestAccount());
    co_await Do(FindLobby());
    if (Press("Lobby/Menu/Friends")) {
        co_await NextUpdate();
        // Run through Do although the routine belongs to another manager, so that Fail can stop it
        // like the rest.
        co_await Do(Hub().people->allianceManager->TestSocialUI());
        Hub().lobbyUIManager->PopAllUI();
        co_await Do(CloseDialogs());
    } else {
        Report("TestSocialUI: UI not open (not logged in?)");
    }
    co_await Seconds(2);
}

Routine PrimaryGameFunctionalityTest::GuardiansAbilitiesTest() {
    Report("PrimaryGameFunctionalityTest guardians/abilities start");
    co_await Do(LoadMainScene());
    co_await Do(FindLobby());
    // This test does not sign in itself and does not check which panel opens; it goes through the
    // screens so that errors on the way can show.
    Press("Lobby/Menu/Guardians");
    co_await Seconds(5);
    // Closes the detail view it has opened, so that the menu is back in front for the next press.
    co_await Do(TestDetailView());
    Press("Lobby/Menu/Abilities");
    co_await Seconds(7);
    Hub().lobbyUIManager->PopAllUI();
    co_await Seconds(2);
}

Routine PrimaryGameFunctionalityTest::TestDetailView() {
    // Having no card to press is no failure; the test just goes on without the detail view.
    if (!PressOn<CharacterCardUI_NEW>(scene)) co_return;
    co_await Seconds(5);
    Hub().lobbyUIManager->PopUI();
}

}  // namespace zandrel
