/*
 * Compares the text ids that the configuration leads to with a table of texts. CheckNames reports
 * ids of items, seasons and map sets that the table lacks. AddNamesOfItems instead enters ids into
 * a TextUse, and does so for more items than CheckNames asks about. Both build ids from the same
 * two lists, so a kind of text added there affects both.
 */
#include "Configuration.pb.h"

#include "authoring/Rules.h"
#include "authoring/TextTable.h"
#include "authoring/TextUse.h"
#include "checks/ConfigurationView.h"
#include "schema/ElementPath.h"
#include "schema/TextIds.h"

namespace zandrel {
namespace {

constexpr const char* TEXTS_OF_GUARDIANS[] = {"Name", "Role", "ShortDescription", "Capabilities", "Backstory"};
constexpr const char* TEXTS_OF_ABILITIES[] = {"Name", "Type", "Capabilities", "Backstory"};

void CheckText(const ConfigurationView& view, const TextTable& texts, const std::string& path, const std::string& id) {
    // An empty id is passed over, so fields without a text id are no problem.
    if (!id.empty() && !texts.Contains(id)) view.Broken(path, texts.Language() + " has no text " + id);
}

}  // namespace

void CheckNames(const ConfigurationView& view, const TextTable& texts) {
    for (const auto& [id, item] : view.items) {
        const auto& data = *item.data;
        CheckText(view, texts, item.path + "/metaData/nameLocID", data.metadata().namelocid());
        // A name id written in the item is checked even when the item is disabled; the ids derived
        // from its data are checked for enabled ones only.
        if (!view.IsEnabled(data)) continue;
        const std::string name = ItemNameTextId(id, data);
        if (!data.objectdata().isgamemode()) CheckText(view, texts, item.path, name);
        if (data.objectdata().isplayer()) {
            for (const char* text : TEXTS_OF_GUARDIANS) {
                const std::string guardianText = CharacterTextId(data.objectdata().objecttype(), 0, text);
                // The name was dealt with above, and a second check of the same id would report a
                // missing text twice.
                if (guardianText != name) CheckText(view, texts, item.path, guardianText);
            }
        }
        if (data.abilitydata().listed()) {
            for (const char* text : TEXTS_OF_ABILITIES) {
                const std::string abilityText = AbilityTextId(data.abilitydata().abilitytype(), text);
                if (abilityText != name) CheckText(view, texts, item.path, abilityText);
            }
        }
    }
    for (int i = 0; i < view.configuration.eventdatas_size(); ++i) {
        const std::string path = ElementPath("eventDatas", i) + "/battlePassDisplay/";
        const auto& season = view.configuration.eventdatas(i).battlepassdisplay();
        CheckText(view, texts, path + "titleLocID", season.titlelocid());
        CheckText(view, texts, path + "titlePrefixLocID", season.titleprefixlocid());
    }
    for (int i = 0; i < view.configuration.mapsetdatas_size(); ++i) {
        CheckText(view, texts, ElementPath("mapSetDatas", i) + "/nameLocID",
                  view.configuration.mapsetdatas(i).namelocid());
    }
}

void AddNamesOfItems(const ::Configuration::Configuration& configuration, TextUse& use) {
    // The debug string holds the values of the configuration's fields, so ids written there
    // directly, such as those of seasons and map sets, need no lines of their own here.
    use.AddWordsOf(configuration.DebugString());
    for (const auto& item : configuration.configdatas()) {
        // No item is left out for being disabled, no player or not listed, unlike in CheckNames.
        use.Add(ItemNameTextId(item.metaid(), item));
        for (const char* text : TEXTS_OF_GUARDIANS)
            use.Add(CharacterTextId(item.objectdata().objecttype(), 0, text));
        for (const char* text : TEXTS_OF_ABILITIES)
            use.Add(AbilityTextId(item.abilitydata().abilitytype(), text));
    }
}

}  // namespace zandrel
