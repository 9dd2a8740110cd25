#pragma once

#include <vector>

#include "client/metagame/CharacterLoadout.h"
#include "client/ui/DialogContent.h"
#include "engine/animation/Sequence.h"
#include "schema/Types.h"

namespace zandrel {

class CarouselItem;
class FigureImage;
class MetaIDItem;
class Text;

/// What a guardian shows in matches. The player chooses a place and then what stands there; an item that stands
/// elsewhere trades places. Every close saves it.
class LoadoutDialog : public DialogContent {
public:
    using Items = CharacterLoadout::Items;

    void OnClose(bool isCancel) override;

protected:
    /// The player's places are the same with every guardian.
    enum class SlotTypes { PLAYER, GUARDIAN };

    LoadoutDialog();

    void Show(MetaID character, const Items& guardianItems, const Items& playerItems = {});
    Items Equipped(SlotTypes type) const;

    /// The whole catalogue for such a place.
    virtual Items AllItems(SlotTypes type) const = 0;
    virtual Items UnlockedItems(SlotTypes type) const = 0;
    virtual void Save() = 0;

    MetaID guardian = MetaID::UNINITIALIZED;
    bool isSpoken = false;  // the guardian says it

private:
    struct Slot {
        SlotTypes type;
        MetaID item;
        SceneObject* outline;
        MetaIDItem* display;
    };

    void Build();
    void AddSlots(SlotTypes type, const Items& items);
    void AddOption(SceneObject& page, MetaID item, bool isLocked);
    SceneObject& AddCell(SceneObject& parent, float size, MetaID item) const;

    void SelectSlot(std::size_t index);
    void FillOptions();
    void ChangeSelectedSlot(MetaID item);
    void SetItem(Slot& slot, MetaID item);
    /// Beside the guardian.
    void ShowPreview(MetaID item);
    /// For a moment.
    void PreviewLocked(MetaID item);

    std::vector<Slot> slots;
    std::size_t selected = 0;
    FigureImage* figure = nullptr;
    SceneObject* bubble = nullptr;
    MetaIDItem* preview = nullptr;
    Sequence lockedPreview;
    Text* characterLabel = nullptr;
    SceneObject* slotColumn = nullptr;
    CarouselItem* options = nullptr;
    SceneObject* lockedTip = nullptr;
};

class EmoteCustomizationDialog final : public LoadoutDialog {
public:
    static const Template LOOK;

    void Initialize(MetaID character);

private:
    Items AllItems(SlotTypes type) const override;
    Items UnlockedItems(SlotTypes type) const override;
    void Save() override;
};

/// The player's own marks are offered to each guardian, and have no places of their own.
class MarkCustomizationDialog final : public LoadoutDialog {
public:
    static const Template LOOK;

    void Initialize(MetaID character);

private:
    Items AllItems(SlotTypes type) const override;
    Items UnlockedItems(SlotTypes type) const override;
    void Save() override;
};

class TombstoneCustomizationDialog final : public LoadoutDialog {
public:
    static const Template LOOK;

    void Initialize(MetaID character);

private:
    Items AllItems(SlotTypes type) const override;
    Items UnlockedItems(SlotTypes type) const override;
    void Save() override;
};

void ShowEmoteCustomization(GameManager& hub, MetaID guardian);
void ShowMarkCustomization(GameManager& hub, MetaID guardian);
void ShowTombstoneCustomization(GameManager& hub, MetaID guardian);

}  // namespace zandrel
