#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <vector>

namespace zandrel {

enum class Reachability { NOT_REACHABLE, CARRIER_DATA_NETWORK, LOCAL_AREA_NETWORK };
enum class Haptic { LIGHT, MEDIUM, HEAVY };
enum class DeviceAnswer { DONE, NOT_AVAILABLE };

/// True for addresses that a browser may be given: http and https with a host, nothing else.
bool IsWebAddress(const std::string& address);

/// The machine that the game runs on: here a desktop. Other machines and tests answer some questions themselves.
class Device {
public:
    virtual ~Device() = default;

    virtual bool IsMobile() const { return false; }
    /// Texts for reports, such as "ThinkPad X1" and "Debian GNU/Linux 12 (bookworm)".
    virtual std::string Model() const;
    virtual std::string OperatingSystem() const;
    /// What the configuration calls such machines: "Linux", "Windows", "MacOS", "Android" or "IOS".
    virtual std::string Platform() const;
    /// The name of the player's culture, such as "ja-JP".
    virtual std::string CultureName() const;
    /// The given moment as the clock on the player's wall shows it; both count milliseconds since 1970.
    virtual std::int64_t LocalTime(std::int64_t utcMilliseconds) const;
    /// Whether there is a network at all; not whether anybody answers.
    virtual Reachability NetworkReachability() const;
    /// Every font file of the system, by path.
    virtual std::vector<std::filesystem::path> FontFiles() const;

    virtual std::string ClipboardText() const;
    virtual void SetClipboardText(const std::string& text);

    /// Opens the player's browser. False when the address is no web address or there is no browser.
    virtual bool OpenWebAddress(const std::string& address);

    // What a desktop lacks.
    virtual DeviceAnswer Vibrate(Haptic) { return DeviceAnswer::NOT_AVAILABLE; }
    /// The app that the player has chosen for it, empty if they chose none.
    virtual std::optional<std::string> Share(const std::string& /*subject*/, const std::string& /*message*/) {
        return std::nullopt;
    }
    virtual DeviceAnswer AskForReview() { return DeviceAnswer::NOT_AVAILABLE; }
    virtual std::optional<std::string> PushToken() const { return std::nullopt; }

private:
    std::string clipboard;  // for a game without a window
};

}  // namespace zandrel
