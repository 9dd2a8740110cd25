#pragma once

#include <functional>
#include <string>

#include "accounts/DrovanBackendService.h"

namespace zandrel {

class CommandTable;
class GameManager;

/// With what developers try out and put right what the backend keeps. It decides by itself who may do so.
class AdminCommands {
public:
    AdminCommands(GameManager& hub, CommandTable& commands);

private:
    using Json = DrovanBackendService::Json;

    void AddAccountCommands(CommandTable& commands);
    void AddAnswerTests(CommandTable& commands);
    void AddRewardCommands(CommandTable& commands);

    void Call(const std::string& function, const Json& data, std::function<void(const DataWrapper&)> answered = {});
    /// Into the log and onto the screen.
    void ReportError(const DataWrapper& reply) const;
    void ShowSuccess(const std::string& title, const std::string& body) const;

    GameManager& gameManager;
};

}  // namespace zandrel
