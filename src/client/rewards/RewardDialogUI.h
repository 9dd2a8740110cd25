#pragma once

#include "client/ui/DialogContent.h"

namespace zandrel {

class LevelProgressController;
class MetaIDItem;
class RankBadgeUI_NEW;
class RewardSetUI;
class Text;
struct RewardInboxItem;

/// Something that the player was given, before they take it.
class RewardDialogUI final : public DialogContent {
public:
    static const Template LOOK;

    void Initialize(const RewardInboxItem& item);

    Text* contentText = nullptr;
    RewardSetUI* rewardSet = nullptr;
};

/// A guardian has reached a new rank.
class RankUpDialogContent final : public DialogContent {
public:
    static const Template LOOK;

    void Initialize(const RewardInboxItem& item);

    MetaIDItem* guardian = nullptr;
    RankBadgeUI_NEW* rankBadge = nullptr;
    SceneObject* bonusKeys = nullptr;
    Text* bonusKeysText = nullptr;
};

}  // namespace zandrel
