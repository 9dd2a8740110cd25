#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "client/app/ClientManager.h"
#include "client/metagame/KeyInventory.h"

namespace zandrel {

class ElementGroup;
class Text;

/// The keys that matches still hold for the player, and when more are added.
class UnearnedKeysPanel final : public ClientManagerBehaviour {
public:
    explicit UnearnedKeysPanel(const std::vector<KeyType>& kinds);

    void OnFrame() override;

private:
    struct Line {
        KeyType keyType;
        Text* unearned;
        Text* timer;
        std::int64_t shownSeconds = -1;
        int keys = -1;  // to which the text counts, or has counted
        int earned = 0;
    };

    Line AddLine(KeyType keyType, float height);
    void UpdateKeyTimer(Line& line) const;
    std::string TextOfNext(const KeyInventory& keys, std::int64_t seconds) const;
    void CountTo(Line& line, const KeyInventory& keys) const;

    ElementGroup& group;
    std::vector<Line> lines;
};

}  // namespace zandrel
