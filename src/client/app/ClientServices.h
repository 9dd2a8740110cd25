#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <string>

#include "accounts/ServiceAddresses.h"

namespace zandrel {

class Application;
class Content;
class Device;
class HttpClient;
class IAdImplementation;
class IAttributionService;
class ISocialService;
class ResourceFolder;
class Settings;

/// What the program, or a test, gives the client of the machine it runs on. All of it outlives the client.
struct ClientServices {
    Content& content;
    HttpClient& http;
    Settings& settings;
    Device& device;
    /// Maps, texts and the configuration that came with the game.
    const ResourceFolder& resources;
    /// Where the draws of a match on this machine begin that nobody has to repeat; tests give a fixed number.
    std::function<std::uint64_t()> matchSeed;
    /// Where this player's accounts are kept; empty: nowhere.
    std::filesystem::path profileFolder;
    /// Of the backend; empty until it has been found. Matches on this machine need none.
    ServiceAddresses addresses;
    /// It was chosen to play with others there, instead of being the one that every game brings along.
    bool isBackendRemote = false;
    /// Tells of lost focus and missing memory; none in tests without a window.
    Application* application = nullptr;
    /// Who shows adverts here; none: there are no adverts.
    IAdImplementation* adverts = nullptr;
    /// Learns which advert has brought a player; none: nobody does.
    IAttributionService* attribution = nullptr;
    /// Learns how often the game is opened; none: nobody does.
    ISocialService* social = nullptr;
    /// Where more content can be fetched, such as "https://example.org"; empty: nowhere.
    std::string contentHost;
};

}  // namespace zandrel
