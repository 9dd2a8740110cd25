#include "accounts/UserStateManager.h"

#include "UserState.pb.h"

#include "core/LoggerBase.h"
#include "schema/ProtobufReplace.h"

namespace zandrel {

UserStateManager::UserStateManager(LoggerBase& log)
    : logger(log), userState(std::make_unique<::UserState::UserState>()) {}

UserStateManager::~UserStateManager() = default;

void UserStateManager::UpdateUserState(const std::string& path, const std::string& messageJson) {
    const auto whole = ProtobufReplace::Replace(*userState, path, messageJson,
                                                [this](const std::string& reason) { logger.Warn("{0}", reason); });
    if (whole) userState->CopyFrom(*whole);
    Changed.Raise(path);
}

void UserStateManager::Forget() {
    userState->Clear();
    Changed.Raise("");
}

}  // namespace zandrel
