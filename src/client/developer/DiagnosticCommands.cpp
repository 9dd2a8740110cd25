// Whether the game finds out what goes wrong, and how it writes dates.

#include <stdexcept>

#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/developer/CommandTable.h"
#include "client/developer/DebugCommands.h"
#include "core/Clock.h"
#include "core/LoggerBase.h"
#include "engine/platform/Culture.h"
#include "engine/platform/Device.h"
#include "engine/scene/Scene.h"

namespace zandrel {

namespace {

using DateFormat = std::string (Culture::*)(std::int64_t) const;

/// As everybody reads it, and as the player does.
void PrintNow(GameManager& hub, DateFormat format) {
    // The clock is read once, so both lines tell the same moment, already moved to the device's
    // local time.
    const std::int64_t now = hub.services.device.LocalTime(hub.GetClock().UtcMilliseconds());
    // The default culture comes first, then the player's. The member pointer picks the format, so
    // Test1 and Test2 share this loop.
    for (const Culture& culture : {Culture(), hub.lumoLocalization.CurrentCulture()})
        hub.Log().Warn("{0}", (culture.*format)(now));
}

}  // namespace

// Capturing hub by reference refers to the manager itself, not to the local name, so the commands
// stay valid after this method returns, for as long as the manager lives.
void DebugCommands::AddDiagnosticCommands(CommandTable& commands) {
    GameManager& hub = gameManager;
    commands.Add("Test1", {}, "Writes the date, first in English.", [&hub] { PrintNow(hub, &Culture::LongDate); });
    commands.Add("Test2", {}, "Writes date and time, first in English.",
                 [&hub] { PrintNow(hub, &Culture::ShortDateAndTime); });
    commands.Add("DivideByZero", {}, "Does nothing.", [] {});
    // The exception leaves the command uncaught, so whoever runs it has to deal with it.
    commands.Add("ThrowTestException", {}, "Fails, so that one sees where errors end up.",
                 [] { throw std::runtime_error("DebugCommands ThrowTestException()"); });
}

}  // namespace zandrel
