#pragma once

#include <array>

#include "client/app/ClientManager.h"
#include "client/app/FrameOrder.h"
#include "schema/Types.h"

namespace zandrel {

class PlayerHandler;
class SpriteRenderer;

/// While the player builds: the cells in reach, and in one of them what will stand there, green or red.
class ClientPreviewBuildBehavior final : public ClientManagerBehaviour {
public:
    static constexpr int PRIORITY = frame_order::SCREENS;

    void OnCreated() override;
    void OnFrame() override;

private:
    bool IsAimed() const;
    bool CanBuild(const PlayerHandler& player) const;
    void Show(const PlayerHandler& player);
    void SetObjectType(ObjectType type);

    ObjectType objectType = ObjectType::UNINITIALIZED;
    SceneObject* all = nullptr;
    std::array<SpriteRenderer*, 9> cells{};
    SpriteRenderer* chosenCell = nullptr;
    SpriteRenderer* ghost = nullptr;
    SpriteRenderer* arrow = nullptr;  // for what pushes to one side
    SpriteRenderer* possible = nullptr;
    SpriteRenderer* impossible = nullptr;
};

}  // namespace zandrel
