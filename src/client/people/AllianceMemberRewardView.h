#pragma once

#include "client/app/ClientManager.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

class Image;
class PlayerDisc;
class Text;
struct AllianceMember;

/// One of an alliance, and what their win of yesterday is worth to all.
class AllianceMemberRewardView final : public ClientManagerBehaviour {
public:
    static const Template LOOK;
    static constexpr int KEYS_FOR_WIN = 5;
    static constexpr float HEIGHT = 62;

    /// The middles of the columns, from the right end of a row.
    static constexpr float MEDALS = 276;
    static constexpr float WON = 166;
    static constexpr float KEYS = 62;
    static constexpr float COLUMN_WIDTH = 104;
    /// A place in one of the columns, as high as its row.
    static SceneObject& AddColumn(SceneObject& row, float middle);

    void SetData(const AllianceMember& member, bool showsReward);

    // Laid out by the template.

    Image* ground = nullptr;
    PlayerDisc* disc = nullptr;
    Text* nameLabel = nullptr;
    Text* medalCountLabel = nullptr;
    Text* didWinYesterdayLabel = nullptr;
    Text* rewardCountLabel = nullptr;
    Image* rewardImage = nullptr;
};

}  // namespace zandrel
