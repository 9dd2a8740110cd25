/*
 * Goes through the items of the view one by one and tests each for what it must carry along with
 * its kind. Breaches go to view.Broken and the loop carries on, so one bad item does not hide the
 * next. A last step looks up one entry by its id, since no walk over existing items could notice
 * that it is missing.
 */
#include "Configuration.pb.h"

#include "checks/ConfigurationView.h"
#include "checks/Rules.h"
#include "schema/Names.h"

namespace zandrel {
namespace {

using Item = ConfigurationView::Defined<::ConfigData::ConfigData>;

/// Characters, abilities of the collection and skins are hidden for good when nobody says when they are on.
void CheckOffer(const ConfigurationView& view, const Item& item) {
    const auto& data = *item.data;
    const bool isOffered = data.objectdata().isplayer() || data.abilitydata().listed() ||
                           data.abilitydata().dropped() || data.has_characterskindata();
    if (isOffered && !data.has_enabledata()) {
        view.Broken(item.path, Declared(data.metaid()) + " is never offered without enableData");
    }
    // Without enableData this reads a default message, so such an item is reported above and not a
    // second time here.
    if (data.enabledata().requiredversion() > view.configuration.requiredgameversion()) {
        view.Broken(item.path + "/enableData/requiredVersion",
                    "requiredGameVersion is at least as high as every requiredVersion");
    }
}

void CheckRecords(const ConfigurationView& view, const Item& item) {
    const auto& data = *item.data;
    if ((data.has_characterskindata() || data.has_chestdata()) && !data.has_metadata()) {
        view.Broken(item.path, "a skin or chest has metaData for its name and picture");
    }
}

}  // namespace

void CheckItems(const ConfigurationView& view) {
    for (const auto& [id, item] : view.items) {
        CheckOffer(view, item);
        CheckRecords(view, item);
    }

    const auto tombstone = view.items.find(MetaID::TOMBSTONE_UNINITIALIZED_0);
    // The test for end() comes first, so that a missing entry is not dereferenced.
    if (tombstone == view.items.end() || !tombstone->second.data->has_tombstonedata()) {
        view.Broken("",
                    "TOMBSTONE_UNINITIALIZED_0 has tombstoneData: it stands in for every tombstone that is missing");
    }
}

}  // namespace zandrel
