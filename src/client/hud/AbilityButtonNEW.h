#pragma once

#include <array>
#include <string>

#include "client/app/ClientManager.h"
#include "engine/animation/Tween.h"
#include "engine/scene/Vector2.h"
#include "engine/ui/PointerListener.h"
#include "schema/Types.h"

namespace zandrel {

class Image;
class PlayerHandler;
class ResourceUI;
class Text;
struct AbilityInformation;

/// One place of the ability bar: an ability, or room for one.
class AbilityButtonNEW final : public ClientManagerBehaviour, public PointerListener {
public:
    enum class Shape {
        SQUARE,  // for the mouse, with the key that does the same
        ROUND,   // for a finger, which draws it along to aim
    };
    void SetShape(Shape shape);

    // --- What it holds ----------------------------------------------------------------------------------------------

    void Initialize(AbilityType ability);
    void Clear() { Initialize(AbilityType::UNINITIALIZED); }
    bool IsEmpty() const { return abilityType == AbilityType::UNINITIALIZED; }
    /// How high the ability is and how often it can still be used. True when it has risen.
    bool ShowInformation(const AbilityInformation& held);
    /// Whether it can be used now, and if not, for how long.
    void ShowState(const PlayerHandler& player);
    void SetHotkeyName(const std::string& name);

    /// Something new has come.
    void ApplyNewButtonJuice();
    /// Look here.
    void ApplyHighlightButtonJuice();

    AbilityType abilityType = AbilityType::UNINITIALIZED;

    // --- The hand on it ---------------------------------------------------------------------------------------------

    void Hold();
    void LetGo();
    /// How far a finger has drawn it from its place.
    void SetOffset(Vector2 offset);
    /// Of a place beside it, in cells, along the farther axis; 0 on the button itself. Nothing is near one without an
    /// ability, or one that is not shown.
    float DistanceTo(Vector2 world) const;

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;
    void OnPointerEnter(PointerEvent& event) override;
    void OnPointerExit(PointerEvent& event) override;
    void OnFrame() override;
    void OnDisabled() override;

private:
    static constexpr std::size_t MOST_OWNED = 4;  // of one kind, by the configuration

    /// A number that is written anew only when it changes; hidden when it is 0.
    struct Number {
        void Show(int value);
        SceneObject* badge = nullptr;
        Text* text = nullptr;
        int shown = 0;
    };

    void Build();
    void BuildBadges();
    void ShowCosts();
    void ShowOwned();
    void ShowCooldown(const PlayerHandler& player);
    void Pulse(float startScale, float seconds, Ease ease);

    Shape shape = Shape::SQUARE;
    std::string hotkeyName;
    ObjectType objectType = ObjectType::UNINITIALIZED;  // what the ability makes
    bool buttonDown = false;
    bool isPointerOver = false;
    float pointerDownTime = 0;
    float pointerOverTime = 0;
    Tween juice;

    // What it consists of.
    SceneObject* face = nullptr;
    Image* empty = nullptr;
    Image* chosen = nullptr;
    Image* ground = nullptr;
    Image* icon = nullptr;
    Image* shade = nullptr;
    Image* silenced = nullptr;
    ResourceUI* cost = nullptr;
    SceneObject* key = nullptr;
    Text* keyText = nullptr;
    Number seconds;
    Number level;
    Number uses;
    std::array<Image*, MOST_OWNED> owned{};
};

}  // namespace zandrel
