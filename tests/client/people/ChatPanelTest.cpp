/*
 * Checks two rules of the chat panel without sending anything: the order of the channels, and
 * which messages can be clicked as codes. The first sorts plain ChatData objects, the second runs
 * one message view through a table of texts.
 */
#include <algorithm>
#include <gtest/gtest.h>

#include "accounts/DrovanBackendService.h"
#include "client/TestClient.h"
#include "client/people/ChatData.h"
#include "client/people/ChatIO.h"
#include "client/people/ChatMessageController.h"
#include "client/ui/BasicButton.h"
#include "client/ui/UIManager.h"

namespace zandrel {
namespace {

using LinkType = ChatMessageController::TextMessageLinkType;

TEST(ChatDataTest, TeamAndAllianceStandAboveWhoWroteLast) {
    // Stands in the expected order. Team comes first without any message, Alliance with 5 precedes
    // Yara with 9, friends follow by their latest message, and Ines and Kofi, who have none, by
    // name.
    const struct {
        const char* name;
        ChatCategory category;
        std::int64_t lastWords;
    } channels[] = {
        {"Team", ChatCategory::Team, 0},    {"Alliance", ChatCategory::Alliance, 5}, {"Yara", ChatCategory::Friend, 9},
        {"Bruno", ChatCategory::Friend, 7}, {"Ines", ChatCategory::Friend, 0},       {"Kofi", ChatCategory::Friend, 0},
    };
    std::vector<std::unique_ptr<ChatData>> list;
    for (const auto& channel : channels) {
        ChatData& data = *list.emplace_back(std::make_unique<ChatData>());
        data.category = channel.category;
        data.chatPath = data.displayString = channel.name;
        // A 0 leaves the channel without messages instead of adding one from time 0.
        if (channel.lastWords > 0) data.chatMessages.push_back({.timestamp = channel.lastWords});
    }
    // Starts from the opposite order, so CompareTo has to settle even the tie between Ines and
    // Kofi.
    std::ranges::reverse(list);
    std::ranges::sort(list, [](const auto& one, const auto& other) { return one->CompareTo(*other) < 0; });
    std::vector<std::string> names;
    for (const auto& data : list)
        names.push_back(data->displayString);
    EXPECT_EQ(names, (std::vector<std::string>{"Team", "Alliance", "Yara", "Bruno", "Ines", "Kofi"}));
}

TEST(ChatMessageTest, OnlyCodesCanBeFollowed) {
    const TestClient client;
    auto& view = client.hub->uiManager->Layer(ScreenLayer::PANELS)
                     .Child(ChatMessageController::LOOK)
                     .Get<ChatMessageController>();
    // The code must be the entire text. Six capital Latin letters name a team; two or four letters
    // before six digits name a private game. One letter, five digits or a word in front are too
    // much or too little.
    const struct {
        const char* text;
        LinkType type;
    } cases[] = {
        {"QBVRTM", LinkType::Team},
        {"us004711", LinkType::PrivateGame},
        {"EURO123456", LinkType::PrivateGame},
        {"QBVRTm", LinkType::None},
        {"QBVRTMX", LinkType::None},
        {"u004711", LinkType::None},
        {"us00471", LinkType::None},
        {"join QBVRTM", LinkType::None},
        {"<link=QBVRTM>come</link>", LinkType::None},
        {"ЖБВРТМ", LinkType::None},
        {"", LinkType::None},
    };
    for (const auto& each : cases) {
        // Own messages can be clicked just like those of others.
        for (const std::string& sender : {std::string("sven"), client.hub->backendService->GetPlayerID()}) {
            // The same view is filled again and again, so Init must also undo what the previous
            // text had switched on.
            view.Init({.message = each.text, .censoredMessage = each.text, .senderId = sender}, true);
            EXPECT_EQ(view.LinkTypeOfText(), each.type) << each.text;
            EXPECT_EQ(view.messageButton->IsActive(), each.type != LinkType::None) << each.text << " of " << sender;
        }
    }
}

}  // namespace
}  // namespace zandrel
