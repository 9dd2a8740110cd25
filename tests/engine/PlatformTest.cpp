/*
 * Checks how the engine meets its surroundings: text that depends on the culture, web addresses
 * handed to a browser, the player's language, the log's listeners and SDL's events. The real
 * classes run and only what lies around them is replaced: Environment objects set variables for a
 * scope, a temporary folder supplies a pretend xdg-open, and SDL events are built by hand. The log
 * and event tests gather what they hear in one string, so order and repetition are compared along
 * with content.
 */
#include <SDL_events.h>
#include <gtest/gtest.h>
#include <string>
#include <thread>
#include <unistd.h>

#include "Environment.h"
#include "TemporaryFolder.h"
#include "core/Files.h"
#include "engine/platform/Application.h"
#include "engine/platform/Culture.h"
#include "engine/platform/Device.h"
#include "engine/platform/ProgramLog.h"
#include "engine/platform/ShortNumber.h"

namespace zandrel {
namespace {

TEST(CultureTest, NumbersAndDatesFollowTheCulture) {
    // Counted in milliseconds since 1970. Every expected text shows 9:05, so the formatter must
    // not shift the time into another zone.
    constexpr std::int64_t MARCH_15 = 1'710'493'503'000;  // 2024-03-15 09:05:03 UTC
    // The escapes are no-break spaces, which look like plain ones but differ in the byte-wise
    // comparison. The last row shows that an unknown name falls back to the results of en-US.
    const struct {
        const char* name;
        const char* language;
        const char* integer;
        const char* decimal;
        const char* currency;
        const char* date;
        const char* dateAndTime;
    } cases[] = {
        {"en-US", "English", "1,234,567", "2.3", "$4.99", "Friday, March 15, 2024", "3/15/2024, 9:05\u202FAM"},
        {"de-DE", "German", "1.234.567", "2,3", "4,99\u00A0€", "Freitag, 15. März 2024", "15.3.2024, 09:05"},
        {"ja-JP", "Japanese", "1,234,567", "2.3", "￥4.99", "2024年3月15日金曜日", "2024/3/15 9:05"},
        {"zh-TW", "Chinese Traditional", "1,234,567", "2.3", "$4.99", "2024年3月15日 星期五", "2024/3/15 上午9:05"},
        {"zh-CN", "Chinese Simplified", "1,234,567", "2.3", "¥4.99", "2024年3月15日星期五", "2024/3/15 09:05"},
        {"pt", "Portuguese", "1.234.567", "2,3", "R$\u00A04,99", "sexta-feira, 15 de março de 2024",
         "15/03/2024, 09:05"},
        {"no culture", "English", "1,234,567", "2.3", "$4.99", "Friday, March 15, 2024", "3/15/2024, 9:05\u202FAM"},
    };
    for (const auto& expected : cases) {
        const Culture culture(expected.name);
        EXPECT_EQ(culture.Language(), expected.language);
        EXPECT_EQ(culture.Integer(1'234'567), expected.integer);
        // 2.25 is exact in binary and so a true tie; rounding half to even would give 2.2.
        EXPECT_EQ(culture.Decimal(2.25, 1), expected.decimal);
        EXPECT_EQ(culture.Currency(4.99), expected.currency);
        EXPECT_EQ(culture.LongDate(MARCH_15), expected.date);
        EXPECT_EQ(culture.ShortDateAndTime(MARCH_15), expected.dateAndTime);
    }
    EXPECT_EQ(Culture("ar-EG").Decimal(1234.5, 1), "1234.5");  // the digits of the rest of the game
    // Short numbers are cut, not rounded, so nobody is shown more than there is: 1,999,999,999
    // would round to 2.00B, and 16.777 million to 16,8.
    EXPECT_EQ(ShortNumber("en-US", 1'999'999'999), "1.99B");
    EXPECT_EQ(ShortNumber("de-DE", 16'777'217), "16,7\u00A0Mio.");
    EXPECT_EQ(Culture("de-DE").UpperCase("mit Maß"), "MIT MASS");
    EXPECT_EQ(Culture("tr-TR").UpperCase("iyi"), "İYİ");
}

TEST(DeviceTest, OnlyWebAddressesReachTheBrowserAndNoneReachesAShell) {
    const TemporaryFolder folder;
    // The script notes the number of its arguments and the first one. It writes to another name
    // and then renames, so the waiting loop below can't read a half-written file.
    folder.Write("xdg-open",
                 "#!/bin/sh\nprintf '%s|%s' \"$#\" \"$1\" >\"$OPENED.part\"\nmv \"$OPENED.part\" \"$OPENED\"\n");
    std::filesystem::permissions(folder / "xdg-open", std::filesystem::perms::owner_all);
    const std::string opened = folder / "opened";
    const Environment report("OPENED", opened);
    Device device;

    for (const char* refused : {"", "example.org", "file:///etc/passwd", "javascript:alert(1)", "--help", "http://",
                                "https://a b/", "https://a/\nb", "ftp://example.org/", "HTTPS//example.org"}) {
        // The folder comes first so that its xdg-open hides an installed one; the other two are
        // there for the script's mv.
        const Environment path("PATH", folder.Path().string() + ":/usr/bin:/bin");
        EXPECT_FALSE(device.OpenWebAddress(refused)) << refused;
    }
    // A shell would expand this and create the file "hacked". ${IFS} stands in for the space,
    // because an address with a real space is refused.
    const std::string address = "https://example.org/a?b=$(touch${IFS}" + (folder / "hacked").string() + ");`id`&c='\"";
    {
        const Environment path("PATH", folder.Path().string() + ":/usr/bin:/bin");
        ASSERT_TRUE(device.OpenWebAddress(address));
    }
    // The script runs as a process of its own and may finish after the call has returned; 500
    // tries of 10 ms allow it five seconds.
    for (int tries = 0; tries < 500 && !std::filesystem::exists(opened); ++tries)
        usleep(10'000);
    EXPECT_EQ(ReadFile(opened), "1|" + address);
    EXPECT_FALSE(std::filesystem::exists(folder / "hacked"));

    const Environment empty("PATH", "/nowhere");
    EXPECT_FALSE(device.OpenWebAddress("https://example.org/")) << "there is no browser";
}

TEST(DeviceTest, KnowsThePlayersCultureAndWhatADesktopLacks) {
    Device device;
    // Both variables outrank LANG, so they are emptied to keep the machine's own settings out of
    // the test.
    const Environment all("LC_ALL", "");
    const Environment messages("LC_MESSAGES", "");
    for (const auto& [language, culture] :
         {std::pair("ja_JP.UTF-8", "ja-JP"), {"de_AT@euro", "de-AT"}, {"C", "en-US"}}) {
        const Environment chosen("LANG", language);
        EXPECT_EQ(device.CultureName(), culture);
    }
    device.SetClipboardText("eu004711");
    EXPECT_EQ(device.ClipboardText(), "eu004711");
    EXPECT_EQ(device.Vibrate(Haptic::LIGHT), DeviceAnswer::NOT_AVAILABLE);
    EXPECT_EQ(device.Share("x", "y"), std::nullopt);
    EXPECT_EQ(device.AskForReview(), DeviceAnswer::NOT_AVAILABLE);
}

TEST(ProgramLogTest, ListenersHearEveryThreadButNotThemselves) {
    // The listener hears entries although the log's own level is OFF. The mark "!" means that the
    // entry's stack names the test program, which is expected for the error but not for the
    // warning.
    ProgramLog log(LogLevel::OFF);
    std::string heard;
    auto listener = log.Listen([&](const ProgramLog::Entry& entry) {
        heard += std::string(entry.message) + (entry.stack.find("engine-tests") == std::string::npos ? " " : "! ");
        // Were this entry delivered to the listener that writes it, the two would call each other
        // without end.
        log.Write("again", LogLevel::ERROR);
        if (entry.message == "bad") throw std::runtime_error("a listener's fault");
    });
    log.Write("bad", LogLevel::WARN);
    // "worse! " has to stand before "end", so listeners are served before Write returns. The join
    // makes it safe to read the string afterwards.
    std::thread([&] {
        log.Write("worse", LogLevel::ERROR);
        heard += "end";
    }).join();
    EXPECT_EQ(heard, "bad worse! end");
    listener.reset();
    log.Write("late", LogLevel::ERROR);
    EXPECT_EQ(heard, "bad worse! end");
}

TEST(ApplicationTest, PassesTheSystemsNoticesOnOnce) {
    Application application;
    std::string trace;
    const Subscription pause = application.PauseChanged.Subscribe([&](bool now) { trace += now ? 'P' : 'p'; });
    const Subscription focus = application.FocusChanged.Subscribe([&](bool now) { trace += now ? 'F' : 'f'; });
    const Subscription memory = application.LowMemory.Subscribe([&] { trace += 'm'; });
    const Subscription end = application.Quitting.Subscribe([&] { trace += 'q'; });
    const auto window = [](std::uint8_t change) {
        SDL_Event event{};
        event.type = SDL_WINDOWEVENT;
        event.window.event = change;
        return event;
    };
    const auto notice = [](std::uint32_t type) {
        SDL_Event event{};
        event.type = type;
        return event;
    };
    // Gaining focus changes nothing at the start, losing it gives "f". Minimizing gives "P", and
    // the background notice adds nothing to a pause that is already on. Restoring gives "p", low
    // memory "m", the key nothing, and two quits a single "q".
    for (const SDL_Event& event :
         {window(SDL_WINDOWEVENT_FOCUS_GAINED), window(SDL_WINDOWEVENT_FOCUS_LOST), window(SDL_WINDOWEVENT_MINIMIZED),
          notice(SDL_APP_DIDENTERBACKGROUND), window(SDL_WINDOWEVENT_RESTORED), notice(SDL_APP_LOWMEMORY),
          notice(SDL_KEYDOWN), notice(SDL_QUIT), notice(SDL_QUIT)}) {
        application.Handle(event);
    }
    EXPECT_EQ(trace, "fPpmq");
    EXPECT_TRUE(application.HasQuit());
    EXPECT_TRUE(Application::Version().starts_with("1."));
}

}  // namespace
}  // namespace zandrel
