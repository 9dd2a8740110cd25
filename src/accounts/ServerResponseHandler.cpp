/*
 * Reads the list of changes that a message may carry and gives them out one by one, in the order
 * of the list. HandleServerResponse parses the list, offers each change to the caller's `taken` if
 * there is one, and hands what is left to Apply. Apply writes a change of the user state into
 * UserStateManager and raises signals for the other kinds it knows; no value is kept here.
 */
#include "accounts/ServerResponseHandler.h"

#include <exception>
#include <stdexcept>

#include "ServerResponses.pb.h"

#include "accounts/DataWrapper.h"
#include "accounts/UserStateManager.h"
#include "core/LoggerBase.h"
#include "schema/ProtobufJson.h"

namespace zandrel {

namespace {

constexpr const char* SERVER_RESPONSE_KEY = "serverResponses";

template <class Map>
ServerResponseHandler::Texts ToTexts(const Map& map) {
    // Protobuf's own map has no fixed order; the copy is sorted by name, so listeners get the same
    // entries in the same order.
    return {map.begin(), map.end()};
}

/// "UpdateCurrency".
std::string CaseName(const ServerResponseHandler::Response& response) {
    // The case of a oneof is the number of the field that is set. With none set it is 0, which no
    // field has, so the lookup gives null and the name is "None".
    const auto* member = response.GetDescriptor()->FindFieldByNumber(response.response_case());
    std::string name = member ? member->name() : "None";
    if (name[0] >= 'a' && name[0] <= 'z') name[0] = static_cast<char>(name[0] - 'a' + 'A');
    return name;
}

}  // namespace

ServerResponseHandler::ServerResponseHandler(UserStateManager& state, LoggerBase& log)
    : userState(state), logger(log) {}

void ServerResponseHandler::HandleServerResponse(const DataWrapper& message,
                                                 const std::function<bool(const Response&)>& taken) {
    if (!message.ContainsKey(SERVER_RESPONSE_KEY) || message.IsNull(SERVER_RESPONSE_KEY)) return;
    ::ServerResponses::ServerResponses changes;
    ParseJson(message.GetChildData(SERVER_RESPONSE_KEY)->AsJSONString(), changes, UnknownMembers::IGNORED);
    constexpr int MOST = 500;  // each may change what is shown
    // Thrown before the first change is applied and outside the try below, so it reaches the
    // caller: of 500 changes each gets its turn, of 501 none does.
    if (changes.responses_size() > MOST) throw std::runtime_error("More changes than an answer can bring");
    for (const Response& response : changes.responses()) {
        if (taken && taken(response)) continue;
        // Of a newer backend: whoever takes responses may look at it once more.
        if (taken && response.response_case() == Response::RESPONSE_NOT_SET) taken(response);
        // What was applied before a failure stays applied, and the loop goes on with the next
        // change.
        try {
            Apply(response);
        } catch (const std::exception& error) {
            logger.Error("ServerResponseHandler.HandleServerResponse exception occurred while handling {0}: {1}",
                         CaseName(response), error.what());
        }
    }
}

void ServerResponseHandler::Apply(const Response& response) {
    switch (response.response_case()) {
        case Response::kUpdateUserState:
            userState.UpdateUserState(response.updateuserstate().path(), response.updateuserstate().value());
            break;
        case Response::kUpdateConfiguration:
            ConfigurationChanged.Raise(response.updateconfiguration().version(), response.updateconfiguration().hash());
            break;
        case Response::kUpdateUserProperties:
            // One signal for each property, in the order of their names, while quests and AB
            // values go out as one map.
            for (const auto& [name, value] : ToTexts(response.updateuserproperties().properties()))
                UserPropertyChanged.Raise(name, value);
            break;
        case Response::kUpdateCurrency: {
            const auto& currency = response.updatecurrency();
            CurrencyChanged.Raise(currency.metaid(), currency.value(), currency.source());
            break;
        }
        case Response::kUpdateSession:
            SessionCounted.Raise(response.updatesession().count());
            break;
        case Response::kUpdateABConfig:
            // The map is a temporary that ends with this statement, so a listener that wants it
            // later has to copy it.
            ABConfigChanged.Raise(ToTexts(response.updateabconfig().abconfigvalues()));
            break;
        case Response::kUpdateItemScrolls: {
            const auto& item = response.updateitemscrolls();
            ItemScrollsChanged.Raise(item.metaid(), item.spent(), item.unspent());
            break;
        }
        case Response::kUpdateMetaLevelTimestamp:
            MetaLevelReached.Raise(response.updatemetaleveltimestamp().level(),
                                   response.updatemetaleveltimestamp().timestamp());
            break;
        case Response::kUpdateNewTag:
            NewTagChanged.Raise(response.updatenewtag().tag(), response.updatenewtag().isnew());
            break;
        case Response::kUpdateQuests:
            QuestsChanged.Raise(ToTexts(response.updatequests().quests()));
            break;
        // A response with nothing set also ends here, without a signal or a log entry.
        default:
            break;  // of a newer backend
    }
}

}  // namespace zandrel
