#include "client/ui/DialogFrame.h"

#include "engine/draw/SpriteIndex.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/Text.h"

namespace zandrel {

void DialogFrame::SetContents(SceneObject& content, const std::string& title, bool hasCloseButton) {
    SetTitle(title);
    if (auto* receiver = content.Find<IDialogContent>()) receiver->SetDialogFrame(*this);
    closeButton->SetActive(hasCloseButton);
}

void DialogFrame::SetTitle(const std::string& title) {
    if (titleText) titleText->SetMarkedText(title);
}

void DialogFrame::ShowAsError() {
    if (titleText) ground->sprite = scene.sprites.Find("interface/dialog-error");
}

void DialogFrame::ResizeToContents() {
    LayoutGroup::Arrange(object);
}

}  // namespace zandrel
