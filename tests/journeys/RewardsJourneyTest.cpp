#include <algorithm>

#include "Journey.h"
#include "accounts/DataWrapper.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/rewards/OpenChestModel.h"

namespace zandrel {
namespace {

struct RewardsJourney : Journey {
    void OpenChests(const char* shape) {
        const auto name = [shape](const char* station) { return std::string(station) + shape; };
        auto model = std::make_shared<OpenChestModel>(DataWrapper(DataWrapper::Json::parse(R"({"chestsContents": [
            {"chestType": 35, "tags": [], "chestContents": [
                {"metaID": 1, "spent": 0, "unspent": 150}, {"metaID": 85, "spent": 0, "unspent": 22},
                {"metaID": 17, "spent": 0, "unspent": 8}, {"metaID": 60, "spent": 0, "unspent": 0}]},
            {"chestType": 33, "tags": [], "chestContents": [{"metaID": 1, "spent": 0, "unspent": 25}]}]})")));
        client.hub->lobbyUIManager->PushUI(OverlayState::OPEN_CHEST, model);
        Run(0.6);
        TakePicture(name("chest-closed"));
        Click("Open");
        Run(2.3);
        TakePicture(name("chest-coins"));
        Run(4);
        TakePicture(name("chest-coins-there"));
        Click("Next");
        Run(2.5);
        TakePicture(name("chest-points"));
        Click("Skip");
        Run(1);
        Click("Open");
        Run(5);
        Click("Next");
        Run(3);
        TakePicture(name("chest-summary"));
        Click("Done");
        Run(0.5);
        EXPECT_TRUE(Sees("Play"));
    }
};

TEST_F(RewardsJourney, ChestsShowAllThatIsInThem) {
    Run(1);
    OpenChests("");
    SetScreen(844, 390);
    Run(0.5);
    OpenChests("-phone");
}

}  // namespace
}  // namespace zandrel
