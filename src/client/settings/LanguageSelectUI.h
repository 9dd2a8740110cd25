#pragma once

#include <string>
#include <vector>

#include "client/app/ClientManager.h"

namespace zandrel {

class ChoiceButtons;

/// The languages that there are texts for. Another one is spoken when the game has begun anew.
class LanguageSelectUI final : public ClientManagerBehaviour {
public:
    void OnCreated() override;

private:
    void AskForRestart(const std::string& language);
    void ShowCurrent() const;

    std::vector<std::string> names;
    ChoiceButtons* choices = nullptr;
};

}  // namespace zandrel
