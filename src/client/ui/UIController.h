#pragma once

#include <memory>
#include <utility>

#include "client/app/ClientManager.h"

namespace zandrel {

class Template;

/// What a panel is told when it is opened: whoever opens it derives a class from this.
class UIModel {
public:
    virtual ~UIModel() = default;
};

/// Base of what fills the whole screen, such as the shop or the quests. A new panel is a class with a template, and a
/// line in its room's `Compose….cpp`:
///
///     class QuestsUIController final : public UIController {
///     public:
///         static const Template LOOK;
///         QuestsUIController() : list(AddList(AddPanelPage(object, "Quests/Title").room)) {}
///         void Show() override {  // reads anew what may have changed
///             list.content->DestroyChildren();
///             for (const std::string& quest : quests) AddLabel(*list.content, quest);
///         }
///         ScrollView& list;
///     };
///     const Template QuestsUIController::LOOK{"Quests", [](SceneObject& o) { o.Add<QuestsUIController>(); }};
///
///     hub.lobbyUIManager->AddPanel({OverlayState::QUESTS, QuestsUIController::LOOK});
///
/// `gameManager.lobbyUIManager->PushUI(OverlayState::QUESTS)` opens it, and so does its button at home, a row in
/// `LobbyUIController_NEW::BuildMenus`.
class UIController : public ClientManagerBehaviour {
public:
    /// Called before each `Show` that follows a push; `model` is none where nobody gave one.
    virtual void SetModel(std::shared_ptr<UIModel> newModel) { model = std::move(newModel); }
    /// It comes to the top of the stack, for the first time or again.
    virtual void Show();
    /// Another panel lies over it, or it is closed.
    virtual void Hide();
    /// The way back first leads out of what the panel itself has opened, such as the details of an item. True when it
    /// did; else the panel closes.
    virtual bool StepBack() { return false; }
    /// Once, for a panel that is made with the lobby instead of at its first push.
    virtual void Init() {}

    /// Closes the panel, which must be the topmost.
    void Close();

protected:
    /// None when it was opened with another kind of model, or with none.
    template <class Model>
    Model* ModelAs() const {
        return dynamic_cast<Model*>(model.get());
    }

    std::shared_ptr<UIModel> model;
};

}  // namespace zandrel
