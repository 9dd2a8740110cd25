/*
 * Lays out the card of one camp on the object it is given and returns the component that later
 * fills it. Half measures from the outer upper corner, so the same numbers serve the left card and
 * its mirror on the right. The side also picks the colours: the left card wears those of the
 * player's own team, the right one those of the other. Texts start empty, and the setters of
 * TeamScoreUI fill them.
 */
#include "client/hud/SignGround.h"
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

    // Anchor and pivot share the outer upper corner, so both distances count inward from there. A
    // part 12 from outside and 4 from the top lands at {12, -4} on the left card and at {-12, -4}
    // on the right one.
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
    constexpr float WORDS = 54;  // beside the banner
    constexpr float BAR_WIDTH = 138;
    const Half half{isRight};
    const SideColors& colors = SideColors::Of(isRight ? Side::OTHER : Side::TEAM);
    auto& ground = parent.Add<Image>("interface/tab");
    ground.color = SIGN_GROUND;
    ground.catchesPointer = false;
    auto& camp = parent.Add<TeamScoreUI>();

    // With -4 from the top the banner sticks out above the card. It spans 6 to 48, and the flag,
    // from 12 to 42, sits in its middle.
    half.Picture(parent, "teams/banner", 6, -4, {42, 56}).color = colors.bar;
    camp.flag = &half.Picture(parent, "teams/sola", 12, 4, {30, 30});
    camp.nameText = &half.Words(AddTitle(parent, "", 20), WORDS, 6, {78, 26}, half.Outside());
    camp.nameText->color = colors.name;
    camp.nameText->style.smallestSize = style::TEXT_SIZE;
    SceneObject& crystals = parent.Child("Towers");
    // The name ends at 54 + 78 = 132, where the towers begin. They end at 192, just as the bar
    // below does with 54 + 138.
    half.Place(crystals, WORDS + 78, 8, {60, 20});
    camp.crystalDisplay = &crystals.Add<TeamCrystalHealthDisplay>(towers);
    camp.crystalDisplay->color = colors.bar;
    camp.crystalDisplay->isMirrored = isRight;

    camp.scoreText = &half.Words(AddTitle(parent, "", 34), 196, 12, {40, 44}, TextAlign::MIDDLE);
    // SetScore scales this object, so its pivot moves to the middle to let it swell evenly to all
    // sides. The position must then name the middle too: 196 + 40 / 2 = 216 across and 12 + 44 / 2
    // = 34 down, half the height of the card.
    camp.scoreText->rect.SetPivot({0.5F, 0.5F});
    camp.scoreText->rect.SetAnchoredPosition({isRight ? -216.0F : 216.0F, -SIZE.y / 2});

    SceneObject& health = parent.Child("Health");
    half.Place(health, WORDS, 36, {BAR_WIDTH, 24});
    camp.bar = &health.Add<Bar>();
    camp.bar->color = colors.bar;
    camp.bar->edge = 3;
    camp.healthText = &half.Words(AddLabel(parent, ""), WORDS, 34, {BAR_WIDTH, 28}, TextAlign::MIDDLE);
    camp.healthText->outline = 2;

    camp.people = &parent.Child("People");
    half.Place(*camp.people, WORDS, SIZE.y + 2, {94, 26});
    auto& below = camp.people->Add<Image>("interface/tab");
    below.color = SIGN_GROUND;
    below.catchesPointer = false;
    // Each number starts 22 after its picture, which is 20 wide. The second pair starts at 50 and
    // ends at 92, within the 94 of the strip.
    const auto addNumber = [&](const char* picture, float fromOutside) {
        half.Picture(*camp.people, picture, fromOutside, 3, {20, 20});
        return &half.Words(AddLabel(*camp.people, ""), fromOutside + 22, 0, {20, 26}, half.Outside());
    };
    camp.humansText = addNumber("icons/member", 6);
    camp.botsText = addNumber("icons/bot", 50);
    // Stays hidden until SetNumberOfPlayers reports somebody.
    camp.people->SetActive(false);
    return camp;
}

}  // namespace zandrel
