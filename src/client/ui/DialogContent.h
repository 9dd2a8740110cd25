#pragma once

#include "client/app/ClientManager.h"
#include "client/ui/DialogFrame.h"

namespace zandrel {

/// Base of what stands in a dialog. A new dialog is a class with a template, which builds it and ties its parts to its
/// fields:
///
///     class RenameDialog final : public DialogContent {
///     public:
///         static const Template LOOK;
///         TextField* name = nullptr;
///     };
///
///     const Template RenameDialog::LOOK{"RenameDialog", [](SceneObject& content) {
///         auto& dialog = content.Add<RenameDialog>();
///         AddDialogColumn(content, style::FORM_WIDTH);
///         dialog.name = &AddTextField(content, "Team name");
///         AddDialogButtons(content, {{"Save", style::MAIN_BUTTON}})[0]->SetClickCallback([&dialog] { dialog.Close();
///         });
///     }};
///
///     gameManager.dialogManager->ShowFramed<RenameDialog>("Your team");
class DialogContent : public ClientManagerBehaviour, public DialogFrame::IDialogContent {
public:
    /// None while it is shown by itself.
    DialogFrame* dialogFrame = nullptr;

    /// Adjusts what differs inside of a frame.
    void SetDialogFrame(DialogFrame& frame) override;
    /// The first to hear of the close, whoever has caused it.
    virtual void OnClose(bool /*isCancel*/) {}

    void Close(bool isCancel = false);
};

}  // namespace zandrel
