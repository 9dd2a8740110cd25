#include "client/app/GameManager.h"
#include "client/controls/AbilityButtonUIManager.h"
#include "client/hud/AbilityButtonNEW.h"
#include "client/hud/ResourceUI.h"
#include "client/objects/PictureName.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Scene.h"
#include "engine/ui/ElementGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

/// Places count from the middle, in units of the canvas.
struct ButtonMeasures {
    Vector2 size;
    const char* picture;  // of the ground; its companions end in "-empty", "-shade" and "-chosen"
    float icon;
    Vector2 chosen;
    Vector2 shade;
    Image::Fill cooldown;
    Vector2 cost;
    float costHeight;
    Vector2 level;
    float letters;
};
constexpr ButtonMeasures SQUARE{.size = {74, 77},
                                .picture = "controls/slot",
                                .icon = 50,
                                .chosen = {86, 89},
                                .shade = {68, 68},
                                .cooldown = Image::Fill::FROM_TOP,
                                .cost = {0, -35},
                                .costHeight = 24,
                                .level = {30, 32},
                                .letters = 15};
constexpr ButtonMeasures ROUND{.size = {94, 97},
                               .picture = "controls/round",
                               .icon = 58,
                               .chosen = {106, 109},
                               .shade = {84, 84},
                               .cooldown = Image::Fill::ANTICLOCKWISE,
                               .cost = {0, -44},
                               .costHeight = 28,
                               .level = {31, 30},
                               .letters = style::TEXT_SIZE};

/// What an ability is good for can be told by its colour.
double HueOf(const GameManager& hub, AbilityType ability) {
    const GameData& data = *hub.sharedGameManager->gameData;
    if (data.IsDashVariantAbilityType(ability)) return style::GOLD;
    if (data.IsTrap(data.GetSpawnedObjectTypeFromAbility(ability))) return style::ORANGE;
    switch (ability) {
        case AbilityType::PHASE:
            return style::GOLD;
        case AbilityType::SPIDER_WEB:
            return style::ORANGE;
        case AbilityType::BERSERK:
        case AbilityType::DAMAGE_BONUS:
        case AbilityType::DISGUISE:
        case AbilityType::HEALTH_POTION:
        case AbilityType::MAGIC_ARMOR:
            return style::BLUE;
        case AbilityType::CHAIN_LIGHTNING:
            return style::VIOLET;
        default:
            break;
    }
    if (hub.abilityButtonUIManager->UseBuildMode(ability)) return style::GREEN;
    return hub.abilityButtonUIManager->UseNextShotMode(ability) ? style::RED : style::VIOLET;
}

Image& AddPicture(SceneObject& parent, const std::string& sprite, Vector2 size, Vector2 place = {}) {
    Image& image = AddImage(parent, "Picture", sprite, {0.5F, 0.5F}, place, size);
    image.catchesPointer = false;
    return image;
}

Text& AddNumber(SceneObject& parent, float size, Vector2 place) {
    Text& number = AddLabel(parent, "", size);
    number.rect.SetSize({60, size * 1.5F});
    number.rect.SetAnchoredPosition(place);
    number.outline = style::OUTLINE * 1.6F;
    number.outlineColor = style::EDGE;
    number.catchesPointer = false;
    return number;
}

}  // namespace

void AbilityButtonNEW::Build() {
    const ButtonMeasures& measures = shape == Shape::SQUARE ? SQUARE : ROUND;
    juice.Kill();
    object.DestroyChildren();
    object.Rect().SetSize(measures.size);
    const std::string picture = measures.picture;
    empty = &AddPicture(object, picture + "-empty", measures.size);
    face = &AddRectangle(object, "Face", measures.size);
    chosen = &AddPicture(*face, picture + "-chosen", measures.chosen);
    ground = &AddPicture(*face, picture, measures.size);
    // Fingers are followed by the sticks.
    ground->catchesPointer = shape == Shape::SQUARE;
    icon = &AddPicture(*face, "controls/slot", {measures.icon, measures.icon}, {0, 2});
    shade = &AddPicture(*face, picture + "-shade", measures.shade, {0, 1.5F});
    shade->color = style::EDGE.WithAlpha(0.66F);
    shade->fill = measures.cooldown;
    BuildBadges();
}

void AbilityButtonNEW::BuildBadges() {
    const ButtonMeasures& measures = shape == Shape::SQUARE ? SQUARE : ROUND;
    silenced = &AddPicture(*face, "icons/silenced", {measures.icon, measures.icon}, {0, 2});

    Text& wait = AddNumber(*face, 30, {0, 2});
    seconds = {&wait.object, &wait};
    Text& left = AddNumber(*face, measures.letters + 3, {measures.size.x / 2 - 16, -measures.size.y / 2 + 16});
    uses = {&left.object, &left};
    Image& diamond = AddPicture(*face, "controls/level", {40, 40}, measures.level);
    level = {&diamond.object, &AddNumber(diamond.object, measures.letters, {0, 1})};

    Image& pill = AddPicture(*face, "interface/pill", {0, measures.costHeight}, measures.cost);
    pill.color = style::EDGE;
    pill.object.Add<ElementGroup>().catchesPointer = false;  // it hangs out of the button, where one shoots
    auto& row = pill.object.Add<RowLayout>();
    row.fitsWidth = true;
    row.padding = {5, 1, 8, 1};
    cost = &ResourceUI::Add(pill.object, StatisticType::MANA, measures.costHeight - 3);
    for (std::size_t place = 0; place < owned.size(); ++place) {
        const Vector2 from{-measures.size.x / 2 + 5, -measures.size.y / 2 + 12};
        owned[place] =
            &AddPicture(*face, "controls/owned", {12, 12}, from + Vector2{0, 11.F * static_cast<float>(place)});
    }

    Image& cap = AddPicture(*face, "controls/key", {26, 24}, {-measures.size.x / 2 - 3, measures.size.y / 2 + 9});
    key = &cap.object;
    key->Rect().SetPivot({0, 1});
    key->Add<ElementGroup>().catchesPointer = false;
    auto& keyRow = key->Add<RowLayout>();
    keyRow.fitsWidth = true;
    keyRow.padding = {8, 4, 8, 2};
    keyText = &AddLabel(*key, "", measures.letters);
    keyText->color = style::EDGE;
    SetHotkeyName(hotkeyName);
}

void AbilityButtonNEW::Initialize(AbilityType ability) {
    abilityType = ability;
    objectType = Shared().gameData->GetSpawnedObjectTypeFromAbility(ability);
    empty->object.SetActive(IsEmpty());
    face->SetActive(!IsEmpty());
    for (Number* number : {&seconds, &level, &uses}) {
        number->shown = 0;
        number->badge->SetActive(false);
    }
    if (isPointerOver) {
        // What was explained is gone.
        pointerOverTime = 0;
        gameManager.abilityButtonUIManager->HideAbilityDescriptionUIEvent.Raise();
    }
    if (IsEmpty()) return;
    ground->color = Hsv(HueOf(gameManager, ability), 0.8, 0.6);
    icon->sprite = scene.sprites.Find(AbilityPicture(ability));
    ShowCosts();
}

void AbilityButtonNEW::ShowCosts() {
    const std::vector<StatisticValue>* costs = Shared().gameData->abilityCosts.Find(abilityType);
    const bool hasOne = costs && costs->size() == 1;
    cost->object.Parent()->SetActive(hasOne);
    if (!hasOne) return;
    cost->Show(costs->front().statisticType);
    cost->SetValue(static_cast<int>(costs->front().value));
}

void AbilityButtonNEW::SetHotkeyName(const std::string& name) {
    hotkeyName = name;
    key->SetActive(!name.empty() && shape == Shape::SQUARE);
    keyText->SetText(name);
}

}  // namespace zandrel
