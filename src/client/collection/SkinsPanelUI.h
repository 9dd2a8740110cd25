#pragma once

#include <functional>
#include <vector>

#include "client/app/ClientManager.h"
#include "engine/scene/SceneObject.h"
#include "schema/Messages.h"
#include "schema/Types.h"

namespace zandrel {

class ScrollView;

/// The looks of a guardian in a row, to be tried on. Those that the player lacks are darker and show their price, or a
/// lock.
class SkinsPanelUI final : public ClientManagerBehaviour {
public:
    static constexpr float SIZE = 100;

    SkinsPanelUI();

    /// With a frame around one of them. Hides itself for who has a single look.
    void ShowSkinsForCharacter(ObjectType shownCharacter, int selectedSkin);

    std::function<void(int skinId)> onSkinSelected;

private:
    std::vector<int> Skins() const;
    void AddSkin(int skin, bool isSelected);
    void AddPrice(SceneObject& card, const ::Shop::ShopItemData& offer) const;

    ScrollView& road;
    ObjectType character = ObjectType::UNINITIALIZED;
    MetaID characterID = MetaID::UNINITIALIZED;
};

/// None for a look that the shop does not have today.
const ::Shop::ShopItemData* FindOfferOfSkin(GameManager& hub, MetaID character, int skin);

}  // namespace zandrel
