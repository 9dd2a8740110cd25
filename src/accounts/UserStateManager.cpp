/*
 * Keeps the player's state and tells listeners when a part of it is replaced. After an update the
 * signal Changed goes first, then Invoke walks the tree of callbacks that AddCallback has built
 * from their paths.
 */
#include "accounts/UserStateManager.h"

#include "UserState.pb.h"

#include "core/LoggerBase.h"
#include "core/Text.h"
#include "schema/ProtobufReplace.h"

namespace zandrel {

UserStateManager::UserStateManager(LoggerBase& log)
    : logger(log), userState(std::make_unique<::UserState::UserState>()) {}

// Defined here because the header only declares the protobuf type, and unique_ptr needs the whole
// type to delete it.
UserStateManager::~UserStateManager() = default;

void UserStateManager::UpdateUserState(const std::string& path, const std::string& messageJson) {
    const auto whole = ProtobufReplace::Replace(*userState, path, messageJson,
                                                [this](const std::string& reason) { logger.Warn("{0}", reason); });
    if (whole) userState->CopyFrom(*whole);
    Changed.Raise(path);
    Invoke(path);
}

void UserStateManager::Forget() {
    // Cleared in place, so a reference from State() still holds.
    userState->Clear();
    Changed.Raise("");
    Invoke("");
}

Subscription UserStateManager::AddCallback(const std::string& path, std::function<void()> changedCallback) {
    PathNode* node = &root;
    std::vector<std::string_view> parts = Split(path, '/');
    // "a/b/c" waits at the node a/b, together with "a/b/d".
    parts.pop_back();
    for (const std::string_view part : parts) {
        std::shared_ptr<PathNode>& child = node->children[std::string(part)];
        if (!child) child = std::make_shared<PathNode>();
        node = child.get();
    }
    return node->changedCallbacks.Subscribe(std::move(changedCallback));
}

/// From the last node that the path has in common with the callbacks up to the root, each with all below it.
void UserStateManager::Invoke(const std::string& path) {
    std::vector<const PathNode*> way{&root};
    for (const std::string_view part : Split(path, '/')) {
        const auto* child = way.back()->children.Find(std::string(part));
        if (!child) break;
        way.push_back(child->get());
    }
    // A callback for "a/b/c" is called three times for a change at "a/b/x", by way of b, of a and
    // of the root, and once for a change at "z".
    for (auto node = way.rbegin(); node != way.rend(); ++node)
        (*node)->InvokeAll();
}

void UserStateManager::PathNode::InvokeAll() const {
    changedCallbacks.Raise();
    for (const auto& [part, child] : children)
        child->InvokeAll();
}

}  // namespace zandrel
