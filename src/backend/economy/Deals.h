#pragma once

#include <string>
#include <vector>

#include "backend/economy/Treasury.h"

namespace zandrel {

/// Offers that are made to one player: the deals of the day, and one special offer.
class Deals {
public:
    explicit Deals(const Treasury::Surroundings& surroundings) : around(surroundings) {}

    /// Makes new ones once a day. False when nothing changed: clients ask again after each change.
    bool Renew();

    /// Another one in place of a deal that was bought today, once for each. Gives it as the schema writes offers.
    Json Exchange(const std::string& offerID);

    enum class Kind { NONE, DAILY, SPECIAL };
    /// Of an offer by its id; most are the same for everybody.
    Kind KindOf(const std::string& offerID) const;
    /// As it was made to this player, in the form of the user state; none for one that was not.
    const Json* Find(const std::string& offerID) const;

private:
    Json MakeDailyDeals();
    Json MakeSpecialOffer(const std::string& offerID);
    MetaID ItemForPoints(bool isForFavourite, const Json& otherDeals);
    std::vector<MetaID> Missing(const std::vector<MetaID>& items) const;

    Treasury::Surroundings around;
};

}  // namespace zandrel
