#pragma once

#include "client/app/ClientManager.h"
#include "client/metagame/KeyInventory.h"
#include "core/Ref.h"
#include "core/Signal.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

class Image;
class ProgressBar;
class Text;

/// A chest at home with its keys. Those that were earned in a match fly into it as soon as the player sees it again.
class ChestButtonUI_NEW final : public ClientManagerBehaviour {
public:
    explicit ChestButtonUI_NEW(KeyType kind);

    /// From where the next keys come, instead of the chest's own; none: from there again.
    void SetKeySource(SceneObject* source) { keySource = source; }

    void OnCreated() override;
    void OnEnabled() override { ShowKeys(); }

    /// After a chest was opened as well as after the words that there is none yet.
    Signal<> ButtonClickedEvent;

private:
    void ShowKeys();
    void UpdateDisplayedValue(int count);
    void AnimateEarningKeys(int from, int to);
    void TakeFromSource(int from, int to);
    void ThrowKey(float turn);
    void OnChestButtonClicked();

    KeyType keyType;
    Image* ground = nullptr;
    Text* keysText = nullptr;
    Text* badge = nullptr;  // how many chests are ready
    Text* tip = nullptr;
    ProgressBar* bar = nullptr;
    SceneObject* key = nullptr;
    Ref<SceneObject> keySource;
    int lastEarnedInUI = -1;  // below 0: the account is not known yet
    Subscription changes;
    Subscription accounts;
};

}  // namespace zandrel
