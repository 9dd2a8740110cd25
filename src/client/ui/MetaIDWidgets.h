#pragma once

#include <utility>
#include <vector>

#include "client/app/ClientManager.h"
#include "client/ui/BooleanValue.h"
#include "client/ui/MetaIDItem.h"
#include "engine/draw/Color.h"
#include "schema/Messages.h"
#include "schema/MetaIDType.h"

namespace zandrel {

class CosmeticPicture;
class FigureImage;
class Image;
class Text;

// What shows an item of the catalogue: each follows the `MetaIDItem` on its own object or on the nearest one above.
// `AddItemCard` puts them together.

class MetaIDWidget : public ClientManagerBehaviour {
public:
    void OnCreated() override;

protected:
    virtual void ShowItem(MetaID id) = 0;

private:
    Subscription changes;
};

/// Its picture, as large as its object. Guardians are shown whole or, on small places, by their heads.
class MetaIDImage final : public MetaIDWidget {
public:
    /// `CLOSE` is for one that fills much of the screen.
    enum class ImageType { FULL, THUMBNAIL, CLOSE };

    explicit MetaIDImage(ImageType type = ImageType::FULL) : imageType(type) {}

    /// Such as darker, for what the player lacks.
    void SetColor(const Color& color);
    /// For what the player lacks altogether: guardians become one flat shape.
    void ShowShape(const Color& color);

private:
    void ShowItem(MetaID id) override;

    ImageType imageType;
    Image* thing = nullptr;
    CosmeticPicture* cosmetic = nullptr;  // on the same object, once a host may have something for an item
    FigureImage* somebody = nullptr;
};

/// What it is called, on a label.
class MetaIDName final : public MetaIDWidget {
private:
    void ShowItem(MetaID id) override;
};

/// Such as "Rare guardian", on a label.
class MetaIDRarityAndType final : public MetaIDWidget {
private:
    void ShowItem(MetaID id) override;
};

/// The colour of its rarity, on an image.
class MetaIDRarityColor final : public MetaIDWidget {
public:
    /// 1 is as light as it gets.
    explicit MetaIDRarityColor(float share = 0.72F) : brightness(share) {}

private:
    void ShowItem(MetaID id) override;

    float brightness;
};

/// The level that the player has brought it to, on a label. The object is hidden for what has no levels, or is not
/// owned.
class MetaIDLevel final : public MetaIDWidget {
public:
    void OnCreated() override;

private:
    void ShowItem(MetaID id) override;

    MetaID shown = MetaID::UNINITIALIZED;
    Subscription upgrades;
    Subscription inventories;
};

// --- What kind of item it is -----------------------------------------------------------------------------------------

/// Shows the object that fits the item, or else the last one.
class MetaIDTypeObjectSwitch final : public MetaIDWidget {
public:
    using Selections = std::vector<std::pair<MetaIDType, SceneObject*>>;

    MetaIDTypeObjectSwitch(Selections objects, SceneObject* otherwise)
        : selections(std::move(objects)), defaultSelection(otherwise) {}

private:
    void ShowItem(MetaID id) override;

    Selections selections;
    SceneObject* defaultSelection;
};

/// True for some items: `card.Add<MetaIDTest>(IsSkin)`.
class MetaIDTest final : public BooleanValue {
public:
    using Test = bool (*)(const ::ConfigData::ConfigData& entry);

    explicit MetaIDTest(Test asked) : test(asked) {}
    void OnCreated() override;

private:
    Test test;
    Subscription changes;
};

bool IsAbilityOrCharacter(const ::ConfigData::ConfigData& entry);
bool IsChest(const ::ConfigData::ConfigData& entry);
bool IsSkin(const ::ConfigData::ConfigData& entry);

}  // namespace zandrel
