#pragma once

#include <functional>
#include <memory>
#include <string>

#include "client/ui/DialogContent.h"
#include "schema/Types.h"

namespace zandrel {

struct CreatePrivateGameModel;

/// The maps on which a private game can be played, each with its picture.
class MapSelectionController final : public DialogContent {
public:
    static const Template LOOK;

    void Setup(NetworkGameMode mode, std::shared_ptr<CreatePrivateGameModel> privateGame,
               std::function<void()> whenClosed);
    void OnClose(bool isCancel) override;

private:
    void Build();
    void AddMap(const std::string& mapFilename);
    void OnMapSelected(const std::string& mapFilename);

    SceneObject* maps = nullptr;
    NetworkGameMode gameMode{};
    std::shared_ptr<CreatePrivateGameModel> model;
    std::function<void()> closeCallback;
};

/// How players call a map; an empty name stands for any.
std::string GetMapLabel(const GameManager& hub, const std::string& mapFilename);

}  // namespace zandrel
