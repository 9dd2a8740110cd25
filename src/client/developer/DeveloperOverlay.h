#pragma once

#include <string_view>

#include "client/app/ClientManager.h"
#include "schema/Types.h"

namespace zandrel {

class Text;

/// The figures in the upper right corner: how fast the game is drawn, and how well it hears of its server.
class DeveloperOverlay final : public ClientManagerBehaviour {
public:
    void Show(bool isShown);
    void Toggle();
    /// A second list, of how the connection does.
    void ToggleConnection();

    /// That was asked for last.
    void ShowMode(NetworkGameMode mode);

    void OnCreated() override;
    void OnFrame() override;

private:
    SceneObject& AddPanel(int numLines, float right);
    /// Its reading stands at the end of the line.
    static Text& AddLine(SceneObject& list, std::string_view name);

    SceneObject* panel = nullptr;
    Text* updates = nullptr;
    Text* modeText = nullptr;

    SceneObject* connection = nullptr;
    Text* room = nullptr;
    Text* serverTime = nullptr;
    Text* clockError = nullptr;
    Text* confirmed = nullptr;
};

}  // namespace zandrel
