#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "backend/Calendar.h"
#include "backend/Request.h"
#include "schema/Messages.h"
#include "schema/Types.h"

namespace zandrel {

class Changes;
class GameRules;
class Random;
struct Account;

/// All that an account gains and pays. Purchases, claims, chests and the inbox give through it, so that the same thing
/// is worth the same everywhere and clients hear of each change.
class Treasury {
public:
    struct Surroundings {
        Account& account;
        const GameRules& rules;
        Changes& changes;
        Random& random;
        std::int64_t now = 0;  // ms since 1970
        Calendar::Span span{now, now};
    };

    explicit Treasury(const Surroundings& surroundings) : around(surroundings) {}

    /// Who pays gets more of what they own already; who claims it gets a chest instead.
    enum class Occasion { PURCHASE, CLAIM };
    void Give(MetaID item, int count, const std::string& source, Occasion occasion);

    /// Refused when there is too little.
    void Pay(MetaID currency, int amount, const std::string& source);
    void Add(MetaID currency, int amount, const std::string& source);
    /// For the season that runs, else for chests.
    void AddKeys(int keys);
    /// Points with which an item can be brought to its next level.
    void AddPoints(MetaID item, int points);

    /// Also for a look of a guardian.
    bool Owns(MetaID item) const;

    /// Guardians and abilities that can still use points.
    std::vector<MetaID> ItemsToUpgrade() const;

    /// What a screen shows one after the other, as the reply's "chestsContents".
    const Json& Shown() const { return shown; }
    /// The parts of a reply that tell balances, keys and items. The keys that have come due are among them.
    void Describe(Json& reply);

private:
    struct Content {  // of a chest or a gift
        MetaID item;
        int amount;
    };

    void Show(MetaID chest, const std::vector<Content>& contents);
    void GiveItem(MetaID item, int count, const std::string& source, Occasion occasion);
    const ::EventData::EventData& CurrentSeason() const;
    void BuySeason();
    /// Gives a look that the player doesn't have yet: of another kind after the last one of this, and none after the
    /// last of all.
    MetaID FindNewLook(MetaID wantedKind);
    void GiveLook(MetaID kind, const std::string& source);
    void Own(MetaID item, int spentPoints);

    void OpenChest(MetaID chest, const std::string& source);
    void DrawPoints(const Json& rule, std::vector<Content>& contents);
    bool DrawNewItem(const Json& rule, std::vector<Content>& contents);
    std::vector<MetaID> MissingItems(const std::vector<MetaID>& items, int highestRarity) const;
    std::vector<MetaID> MissingLooks(MetaID kind) const;
    int RarityOf(MetaID item) const;
    int Draw(const Json& range);

    Surroundings around;
    Json shown = Json::array();
};

}  // namespace zandrel
