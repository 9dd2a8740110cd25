#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <typeindex>
#include <unordered_map>
#include <utility>
#include <vector>

#include "core/Pending.h"
#include "engine/content/ContentCatalogue.h"
#include "engine/content/ContentDownloads.h"
#include "engine/content/ContentIndex.h"
#include "engine/content/ContentWorker.h"
#include "system/net/HttpClient.h"

namespace zandrel {

/// Where something lies that is read before there is a catalogue: its name, and a path or an address of the web.
struct ContentLocation {
    std::string key;
    std::string id;
};

/// The game's content. What came with the game is found at once by `Find`; everything, that included, can be loaded by
/// address in the background. Any type can be loaded that has
///
///     static constexpr ContentKind KIND;
///     static std::shared_ptr<const T> Read(const ContentFile& file);  // on another thread; throws when it is damaged
///
/// and any other type of which the game provides the objects itself, such as `AnimationSet`.
class Content {
public:
    using Loading = ContentWorker::Mode;

    /// `resources` came with the game, `downloads` is for what is fetched.
    Content(Arrivals& arrivals, HttpClient& http, LoggerBase& log, const std::filesystem::path& resources,
            std::filesystem::path downloads, Loading loading = Loading::IN_BACKGROUND);

    /// As `ContentIndex::Find`.
    const ContentFile* Find(const std::string& name, ContentKind kind = ContentKind::DATA) const {
        return index.Find(name, kind);
    }

    bool Has(const std::string& address) const;

    /// Holders of one address share one object.
    template <class T>
    Pending<std::shared_ptr<const T>> Load(const std::string& address);

    /// Loads each address once. The result has the order of the addresses; it fails when one of them does, after all
    /// others have been tried.
    template <class T>
    Pending<std::vector<std::shared_ptr<const T>>> LoadAll(
        const std::vector<std::string>& addresses,
        const std::function<void(const std::string& address, const T&)>& onEach = {});

    /// Puts an object that was made in code at an address, before whatever else has it.
    template <class T>
    void Provide(const std::string& address, std::shared_ptr<const T> object) {
        provided.insert_or_assign(address, std::pair<std::type_index, Object>(typeid(T), std::move(object)));
    }

    /// Loaded objects are kept for the next one who asks; this lets go of all that nobody holds.
    void ReleaseUnused();

    // Content from a host.

    /// Reads the hash (the SHA-256 of the catalogue) and then the catalogue, which is kept for runs without a network.
    Pending<bool> OpenCatalogue(ContentLocation hash, ContentLocation catalogue);
    /// The bytes still to be fetched before all these can be loaded. Fails when an address is unknown.
    Pending<std::int64_t> DownloadSize(const std::vector<std::string>& addresses);
    /// Deletes everything that was fetched.
    void EmptyDownloads();

    // What a game may replace before it opens a catalogue.

    /// Turns each id into the one that is really used.
    std::function<std::string(const ContentLocation&)> transformId;
    std::function<Pending<std::string>(const ContentLocation&)> readText;
    std::function<ContentCatalogue(std::string_view text, std::string_view place)> readCatalogue;

private:
    using Object = std::shared_ptr<const void>;

    struct Request {
        std::string address;
        ContentKind kind;
        std::type_index type;
        Object (*read)(const ContentFile&);  // none: no file holds such a thing
        std::function<bool()> wanted;
        std::function<void(const Object& object, const std::string& error)> answer;
    };
    template <class T>
    struct Union;

    template <class T>
    static Request RequestFor(const std::string& address);
    void Begin(Request request);
    void Resolve(const Request& request);
    void Read(const ContentFile& file, const Request& request);

    Pending<std::string> ReadTextItself(const ContentLocation& location);
    Routine FetchText(std::string url, Promise<std::string> promise);
    Routine RunOpening(ContentLocation hash, ContentLocation list, Promise<bool> promise);

    Arrivals& arrivals;
    HttpClient& http;
    LoggerBase& logger;
    ContentIndex index;
    ContentCatalogue catalogue;
    std::unordered_map<std::string, std::pair<std::type_index, Object>> provided;
    std::map<std::pair<std::string, std::type_index>, Object> loaded;
    RoutineScheduler routines;
    Arrivals steps;  // our own, so that none of them outlives us
    ContentDownloads downloads;
    ContentWorker worker;  // the first to end: its job may use all of the above
    Subscription polling;
};

template <class T>
Content::Request Content::RequestFor(const std::string& address) {
    Request request{address, ContentKind::ANY, typeid(T), nullptr, {}, {}};
    if constexpr (requires { T::KIND; }) {
        request.kind = T::KIND;
        request.read = [](const ContentFile& file) -> Object { return T::Read(file); };
    }
    return request;
}

template <class T>
Pending<std::shared_ptr<const T>> Content::Load(const std::string& address) {
    const Promise<std::shared_ptr<const T>> promise(arrivals);
    Request request = RequestFor<T>(address);
    request.wanted = [promise] { return promise.Wanted(); };
    request.answer = [promise](const Object& object, const std::string& error) {
        object ? promise.Succeed(std::static_pointer_cast<const T>(object)) : promise.Fail(error);
    };
    Pending<std::shared_ptr<const T>> result = promise.Ask();
    Begin(std::move(request));
    return result;
}

template <class T>
struct Content::Union {
    Promise<std::vector<std::shared_ptr<const T>>> promise;
    std::vector<std::shared_ptr<const T>> objects;
    std::size_t left;
    std::string errors;

    void Take(std::size_t place, std::shared_ptr<const T> object, const std::string& error) {
        objects[place] = std::move(object);
        if (!error.empty()) errors += errors.empty() ? error : "; " + error;
        if (--left > 0) return;
        errors.empty() ? promise.Succeed(std::move(objects)) : promise.Fail(errors);
    }
};

template <class T>
Pending<std::vector<std::shared_ptr<const T>>> Content::LoadAll(
    const std::vector<std::string>& addresses,
    const std::function<void(const std::string& address, const T&)>& onEach) {
    std::vector<std::string> once;
    for (const std::string& address : addresses) {
        if (std::find(once.begin(), once.end(), address) == once.end()) once.push_back(address);
    }
    const Promise<std::vector<std::shared_ptr<const T>>> promise(arrivals);
    if (once.empty()) promise.Succeed({});
    const auto all = std::make_shared<Union<T>>(
        Union<T>{promise, std::vector<std::shared_ptr<const T>>(once.size()), once.size(), {}});
    for (std::size_t place = 0; place < once.size(); ++place) {
        Request request = RequestFor<T>(once[place]);
        request.wanted = [promise] { return promise.Wanted(); };
        request.answer = [all, place, onEach, address = once[place]](const Object& object, const std::string& error) {
            const auto typed = std::static_pointer_cast<const T>(object);
            all->Take(place, typed, error);
            if (typed && onEach) onEach(address, *typed);
        };
        Begin(std::move(request));
    }
    return promise.Ask();
}

}  // namespace zandrel
