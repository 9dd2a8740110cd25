/*
 * Fills a frame that a template has laid out with its title, close button and error looks, and
 * tells the content which frame it stands in. SetContents also gives the content a helper that,
 * while a field is written in above the keyboard, moves the dialog up and slides the content each
 * late frame.
 */
#include "client/ui/DialogFrame.h"

#include <algorithm>

#include "client/ui/FormField.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Element.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/Style.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"

namespace zandrel {

namespace {

/// Whoever writes on a phone sees the title and the field above its keyboard: the dialog stands at the top meanwhile,
/// and its content slides below the title as far as it takes.
class WrittenAboveKeyboard final : public Element {
public:
    explicit WrittenAboveKeyboard(SceneObject& owner) : dialog(owner) {}

    void OnLateFrame() override {
        const TextField* field = FieldAboveKeyboard(object);
        SceneObject& screen = *dialog.Parent();
        const float height = dialog.Rect().Height() * dialog.transform.LocalScale().y;
        // On a screen 800 high, a dialog of 400 moves by (800 - 400) / 2 - 24 = 176, which leaves
        // FREE above it.
        dialog.Rect().SetShift({0, field ? (screen.Rect().Height() - height) / 2 - DialogFrame::FREE : 0});
        // The measured place already includes the last slide, so that is added back. A corner 50
        // below the middle needs GAP + 50; in the next frame it is GAP above, and the sum stays
        // the same.
        slide = field ? std::max(0.0F, slide + style::GAP - AboveMiddle(screen, *field)) : 0;
        rect.SetShift({0, slide});
    }
    void Surround(Surroundings& around) const override {
        if (slide == 0) return;
        // The area moves along with the slide; taking the slide off again clips to where the
        // content stood before, so it does not run over the title.
        Rectangle room = rect.Area();
        room.y -= slide;
        around.Clip(transform.World().Bounds(room));
    }

private:
    static float AboveMiddle(SceneObject& screen, const TextField& field) {
        const Vector2 corner = field.transform.ToWorld(field.rect.Area().Min());
        return screen.transform.ToLocal(corner).y - screen.Rect().Area().Centre().y;
    }

    SceneObject& dialog;
    float slide = 0;
};

}  // namespace

// The receiver hears of the frame after the title is set and may change it, but the close button
// is switched last and overrides what the receiver did to it.
void DialogFrame::SetContents(SceneObject& content, const std::string& title, bool hasCloseButton) {
    SetTitle(title);
    content.Add<WrittenAboveKeyboard>(object);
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
