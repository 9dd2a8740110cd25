/*
 * Describes the running game in one translated line and shows that line in a credits dialog, below
 * the names of the libraries. ShowCredits hands a template to the dialog manager, and the
 * template's callback fills the dialog, calling DescribeVersion for its last text. The help page
 * calls DescribeVersion too, so both places agree. No state is kept here: the numbers are read
 * from the hub at each call.
 */
#include "client/settings/Credits.h"

#include "Configuration.pb.h"

#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/ui/DialogLooks.h"
#include "client/ui/DialogManager.h"
#include "core/Format.h"
#include "engine/platform/Application.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/ui/Text.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

// Shown as it stands, without Translate, since these are proper names; only the heading above it
// is translated.
constexpr const char* LIBRARIES =
    "SDL, FreeType, HarfBuzz, fontconfig, ICU, Protocol Buffers, PCRE2, libcurl, ENet, libwebsockets, libsndfile, OpenSSL, SQLite, "
    "cpp-httplib, JSON for Modern C++, {fmt}, librsvg, cairo, Comfortaa, M+ FONTS, Noto Fonts";

const Template CREDITS{"Credits", [](SceneObject& content) {
                           AddDialogColumn(content, style::FORM_WIDTH);
                           AddDialogText(content).SetText(Translate(content, "Settings/Credits/Libraries"));
                           Text& libraries = AddDialogText(content);
                           libraries.SetText(LIBRARIES);
                           libraries.color = style::FAINT_TEXT;
                           Text& version = AddDialogText(content);
                           version.style.size = style::SMALL_SIZE;
                           version.SetText(DescribeVersion(GameManager::Of(content.scene)));
                           version.color = style::FAINT_TEXT;
                       }};

}  // namespace

std::string DescribeVersion(GameManager& hub) {
    const auto& configuration = hub.sharedGameManager->configurationManager->Configuration();
    // The names on the left must match the placeholders in the translated text. A configuration
    // with version 12 and hash 345 gives "12:345" for config.
    return Translate(hub.object, "Settings/Version",
                     {{"version", Application::Version()},
                      {"config", Format("{0}:{1}", configuration.version(), configuration.hash32())},
                      {"required", std::to_string(configuration.requiredgameversion())},
                      {"bundles", std::to_string(configuration.bundlesversion())}});
}

void ShowCredits(GameManager& hub) {
    hub.dialogManager->ShowFramed(CREDITS, Translate(hub.object, "Generic/Credits"));
}

}  // namespace zandrel
