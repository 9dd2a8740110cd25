/*
 * Finds the object at an address and answers a request with it or with an error. It looks among
 * the provided objects, then the loaded ones, then in the index, and last in the catalogue, whose
 * files are fetched before they are read. Files are read by the worker; its results return as
 * steps, which the polling delivers, so the maps are changed there and need no lock. Addresses in
 * the catalogue are found once OpenCatalogue has read it.
 */
#include "engine/content/Content.h"

#include <stdexcept>

#include "core/Files.h"
#include "system/Secure.h"

namespace zandrel {

namespace {

constexpr const char* KEPT_CATALOGUE = "catalogue.json";

bool IsRemote(const std::string& id) {
    return id.find("://") != std::string::npos;
}

bool Fits(ContentKind kind, ContentKind wanted) {
    // Not symmetric: a request for ANY takes every kind, but a file of kind ANY does not fit a
    // request for a particular one.
    return kind == wanted || wanted == ContentKind::ANY;
}

std::string Quote(const std::string& address) {
    return '"' + address + '"';
}

}  // namespace

Content::Content(Arrivals& handedOutBy, HttpClient& httpToUse, LoggerBase& log, const std::filesystem::path& resources,
                 std::filesystem::path downloadsFolder, Loading loading)
    : transformId([](const ContentLocation& location) { return location.id; }),
      readText([this](const ContentLocation& location) { return ReadTextItself(location); }),
      readCatalogue(&ContentCatalogue::Parse),
      arrivals(handedOutBy),
      http(httpToUse),
      logger(log),
      index(resources),
      routines(log),
      steps(log),
      downloads(std::move(downloadsFolder), http, worker, steps),
      worker(loading),
      polling(arrivals.Poll("Content", [this] {
          routines.Update(0);
          steps.Deliver();
      })) {}

bool Content::Has(const std::string& address) const {
    // A file in the catalogue counts even when it has not been downloaded yet.
    return provided.contains(address) || index.Find(address, ContentKind::ANY) || catalogue.files.contains(address);
}

void Content::Begin(Request request) {
    // Only queues the request, so that an object which is already there is also answered through a
    // step.
    steps.Add([this, request = std::move(request)] { Resolve(request); });
}

void Content::Resolve(const Request& request) {
    // A request that is no longer wanted gets no answer at all, not even an error.
    if (!request.wanted()) return;
    const auto refuse = [&](const char* kind) {
        request.answer(nullptr, Quote(request.address) + " is of another kind: " + kind);
    };
    if (const auto entry = provided.find(request.address); entry != provided.end()) {
        const auto& [type, object] = entry->second;
        // A provided object hides any file at the same address: with the wrong type the request is
        // refused and the search ends.
        return type == request.type ? request.answer(object, {}) : refuse("made by the game");
    }
    // The type is part of the key, so one address can be loaded as two types side by side.
    if (const auto entry = loaded.find({request.address, request.type}); entry != loaded.end()) {
        return request.answer(entry->second, {});
    }
    const auto isMissing = [&] { request.answer(nullptr, "There is no content at " + Quote(request.address)); };
    // Without a way to read, a request can only be met by objects that exist already.
    if (!request.read) return isMissing();
    if (const ContentFile* file = index.Find(request.address, request.kind)) {
        return Fits(file->kind, request.kind) ? Read(*file, request) : refuse(NameOf(file->kind));
    }
    const auto entry = catalogue.files.find(request.address);
    if (entry == catalogue.files.end()) return isMissing();
    const ContentCatalogue::File& file = entry->second;
    if (!Fits(file.kind, request.kind)) return refuse(NameOf(file.kind));
    downloads.Fetch(file, transformId({file.sha256, file.url}),
                    [this, request, path = downloads.PathOf(file)](const std::string& error) {
                        if (!error.empty()) {
                            return request.answer(nullptr, Quote(request.address) + " cannot be fetched: " + error);
                        }
                        Read({request.address, KindOfFile(path), path}, request);
                    });
}

// The request travels to the other thread and back as a whole: what its callbacks hold must go on this one.
void Content::Read(const ContentFile& file, const Request& request) {
    // Mutable, so that the shared request can be moved on into the step. The worker then keeps no
    // reference, and the last one is dropped where the step ends up.
    worker.Add([this, file, asked = std::make_shared<const Request>(request)]() mutable {
        Object object;
        std::string error;
        try {
            // The request may have lost its purpose while it waited in the queue; then the file is
            // not read and nothing is kept.
            if (asked->wanted()) object = asked->read(file);
        } catch (const std::exception& damage) {
            error = Quote(asked->address) + " is damaged: " + damage.what();
        }
        steps.Add([this, asked = std::move(asked), object = std::move(object), error = std::move(error)] {
            // Another load of the same address may have been quicker.
            const Object& shared =
                object ? loaded.try_emplace({asked->address, asked->type}, object).first->second : object;
            // Asked again, as reading takes time. The object stays in the map even if nobody wants
            // it now, and serves the next request until ReleaseUnused.
            if (asked->wanted()) asked->answer(shared, error);
        });
    });
}

void Content::ReleaseUnused() {
    // A count of 1 is the map's own pointer, so nobody else holds the object.
    std::erase_if(loaded, [](const auto& entry) { return entry.second.use_count() == 1; });
}

Pending<std::int64_t> Content::DownloadSize(const std::vector<std::string>& addresses) {
    const Promise<std::int64_t> promise(arrivals);
    std::map<std::string, std::int64_t> missing;  // two addresses may share a file
    std::string unknown;
    for (const std::string& address : addresses) {
        const auto entry = catalogue.files.find(address);
        // What is provided or in the index needs no download and adds nothing to the sum.
        if (provided.contains(address) || index.Find(address, ContentKind::ANY)) continue;
        if (entry == catalogue.files.end()) {
            unknown += ' ' + Quote(address);
        } else {
            // Keyed by digest, so that two addresses with the same file of 5 MB add up to 5 MB and
            // not to 10.
            missing[entry->second.sha256] = downloads.MissingBytes(entry->second);
        }
    }
    std::int64_t bytes = 0;
    for (const auto& [digest, size] : missing)
        bytes += size;
    // One unknown address fails the whole question, and the error names all of them.
    unknown.empty() ? promise.Succeed(bytes) : promise.Fail("There is no content at" + unknown);
    return promise.Ask();
}

void Content::EmptyDownloads() {
    downloads.Empty();
    // Forgets what did not come from the index, so that the next request has to fetch it again.
    // Whoever still holds such an object keeps it.
    std::erase_if(loaded, [this](const auto& entry) { return !index.Find(entry.first.first, ContentKind::ANY); });
}

Pending<std::string> Content::ReadTextItself(const ContentLocation& location) {
    const Promise<std::string> promise(arrivals);
    const std::string id = transformId(location);
    if (IsRemote(id)) {
        // Only a remote text has to be waited for; a local one is read on the spot, and its
        // promise is settled before it is returned.
        routines.Start(FetchText(id, promise));
        return promise.Ask();
    }
    try {
        promise.Succeed(ReadFile(id));
    } catch (const std::exception& failure) {
        promise.Fail(failure.what());
    }
    return promise.Ask();
}

// Takes its arguments by value, because the routine goes on after its caller has returned and
// references to them would dangle.
Routine Content::FetchText(std::string url, Promise<std::string> promise) {
    const Pending<HttpReply> pending = http.Send({.url = std::move(url)});
    co_await pending;
    const HttpReply& reply = pending.Result();
    if (reply.Succeeded()) {
        promise.Succeed(reply.body);
    } else {
        // A failure without an error text is told by its status, such as "status 404".
        promise.Fail(reply.error.empty() ? "status " + std::to_string(reply.status) : reply.error);
    }
}

Pending<bool> Content::OpenCatalogue(ContentLocation hash, ContentLocation list) {
    const Promise<bool> promise(arrivals);
    routines.Start(RunOpening(std::move(hash), std::move(list), promise));
    return promise.Ask();
}

// Compares the kept list with the wanted hash and fetches a new one only when they differ. If the
// hash or the list cannot be had, the kept list is used, so the catalogue also opens without a
// connection.
Routine Content::RunOpening(ContentLocation hash, ContentLocation list, Promise<bool> promise) {
    const std::filesystem::path kept = downloads.folder / KEPT_CATALOGUE;
    std::string text;
    if (std::filesystem::exists(kept)) text = ReadFile(kept);
    const Pending<std::string> wanted = readText(hash);
    co_await wanted;
    // A SHA-256 in hex has 64 characters; a line break or a file name after it is cut off.
    const std::string digest = wanted.Succeeded() ? wanted.Result().substr(0, 64) : std::string();
    std::string error = wanted.Error();
    if (wanted.Succeeded() && digest != ToHex(Sha256(text))) {
        const Pending<std::string> fresh = readText(list);
        co_await fresh;
        error = fresh.Error();
        // The new list replaces the kept one only if it fits the hash, so half a download never
        // gets into the folder.
        if (fresh.Succeeded() && digest == ToHex(Sha256(fresh.Result()))) {
            text = fresh.Result();
            Guard(logger, "Content", [&] { WriteFile(kept, text); });
        } else if (error.empty()) {
            error = "it does not fit its hash";
        }
    }
    // Only a warning, since the kept text may still do. The promise fails below if there is none
    // or it cannot be read.
    if (!error.empty()) logger.Warn("Content: the catalogue cannot be renewed: {0}", error);
    try {
        if (text.empty()) throw std::runtime_error("There is no catalogue");
        // Parsing throws before the assignment, so a damaged list leaves the catalogue as it was.
        catalogue = readCatalogue(text, transformId(list));
        downloads.MakeRoomFor(catalogue);
        promise.Succeed(true);
    } catch (const std::exception& failure) {
        promise.Fail(failure.what());
    }
}

}  // namespace zandrel
