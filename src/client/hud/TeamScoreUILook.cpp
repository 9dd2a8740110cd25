#include "client/hud/TeamCrystalHealthDisplay.h"
#include "client/hud/TeamScoreUI.h"
#include "client/ui/Bar.h"
#include "client/ui/Side.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

/// Lays out one camp from the outer upper corner of its card.
struct Half {
    bool isRight;

    void Place(SceneObject& part, float fromOutside, float fromTop, Vector2 size) const {
        part.Rect().SetAnchors({isRight ? 1.0F : 0.0F, 1});
        part.Rect().SetPivot({isRight ? 1.0F : 0.0F, 1});
        part.Rect().SetSize(size);
        part.Rect().SetAnchoredPosition({isRight ? -fromOutside : fromOutside, -fromTop});
    }
    TextAlign Outside() const { return isRight ? TextAlign::RIGHT : TextAlign::LEFT; }
    TextAlign Inside() const { return isRight ? TextAlign::LEFT : TextAlign::RIGHT; }

    Text& Words(Text& text, float fromOutside, float fromTop, Vector2 size, TextAlign align) const {
        Place(text.object, fromOutside, fromTop, size);
        text.style.align = align;
        text.style.wraps = false;
        text.catchesPointer = false;
        return text;
    }
    Image& Picture(SceneObject& parent, const char* picture, float fromOutside, float fromTop, Vector2 size) const {
        SceneObject& made = parent.Child("Picture");
        Place(made, fromOutside, fromTop, size);
        auto& image = made.Add<Image>(picture);
        image.catchesPointer = false;
        return image;
    }
};

}  // namespace

TeamScoreUI& TeamScoreUI::Add(SceneObject& parent, const TeamTowers& towers, bool isRight) {
    constexpr float BAR_WIDTH = 196;
    const Half half{isRight};
    const SideColors& colors = SideColors::Of(isRight ? Side::OTHER : Side::TEAM);
    auto& ground = parent.Add<Image>("interface/tab");
    ground.color = style::GLASS;
    ground.catchesPointer = false;
    auto& camp = parent.Add<TeamScoreUI>();

    half.Picture(parent, "teams/banner", 10, -4, {58, 70}).color = colors.bar;
    camp.flag = &half.Picture(parent, "teams/sola", 20, 4, {38, 38});
    camp.nameText = &half.Words(AddTitle(parent, "", 22), 78, 8, {100, 28}, half.Outside());
    camp.nameText->color = colors.name;
    camp.people = &parent.Child("People");
    half.Place(*camp.people, 180, 8, {84, 28});
    const auto addNumber = [&](const char* picture, float fromOutside) {
        half.Picture(*camp.people, picture, fromOutside, 4, {20, 20});
        return &half.Words(AddLabel(*camp.people, "", 17), fromOutside + 22, 0, {20, 28}, half.Outside());
    };
    camp.humansText = addNumber("icons/member", 0);
    camp.botsText = addNumber("icons/bot", 42);
    camp.scoreText = &half.Words(AddTitle(parent, "", 38), 276, 8, {48, 46}, half.Inside());
    camp.scoreText->rect.SetPivot({0.5F, 0.5F});
    camp.scoreText->rect.SetAnchoredPosition({isRight ? -300.0F : 300.0F, -31});

    SceneObject& health = parent.Child("Health");
    half.Place(health, 78, 42, {BAR_WIDTH, 18});
    camp.bar = &health.Add<Bar>();
    camp.bar->color = colors.bar;
    camp.bar->edge = 3;
    camp.healthText = &half.Words(AddLabel(parent, "", 15), 78, 40, {BAR_WIDTH, 22}, TextAlign::MIDDLE);
    camp.healthText->outline = 2;

    SceneObject& crystals = parent.Child("Towers");
    half.Place(crystals, 78, 62, {BAR_WIDTH, 28});
    camp.crystalDisplay = &crystals.Add<TeamCrystalHealthDisplay>(towers);
    camp.crystalDisplay->color = colors.bar;
    camp.crystalDisplay->isMirrored = isRight;
    return camp;
}

}  // namespace zandrel
