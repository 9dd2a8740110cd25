/*
 * Fetches files into one folder, where each is named by its digest. `Fetch` asks the host, `Take`
 * hands each piece to the worker to be appended to a ".part" file, and `End` lets the worker run
 * `Complete`, which checks the digest and only then writes the file under its final name. The
 * worker's jobs touch files but never `fetching`; the result comes back through `steps`, where all
 * who wait are told.
 */
#include "engine/content/ContentDownloads.h"

#include <fstream>
#include <set>
#include <stdexcept>
#include <system_error>

#include "core/Files.h"
#include "engine/content/ContentWorker.h"
#include "system/Secure.h"

namespace zandrel {

namespace {

constexpr int PARTIAL_CONTENT = 206;
constexpr std::int64_t MOST_KEPT_BYTES = 2LL << 30U;  // of all hosts and versions together
constexpr std::size_t DIGEST_LENGTH = 64;

// What is missing or cannot be read counts as 0 bytes.
std::int64_t SizeOf(const std::filesystem::path& path) {
    std::error_code missing;
    const std::uintmax_t size = std::filesystem::file_size(path, missing);
    return missing ? 0 : static_cast<std::int64_t>(size);
}

std::int64_t BytesBelow(const std::filesystem::path& folder) {
    std::int64_t sum = 0;
    std::error_code missing;
    for (const auto& entry : std::filesystem::directory_iterator(folder, missing))
        sum += SizeOf(entry.path());
    return sum;
}

}  // namespace

// Addresses with the same digest and ending share one file, whatever the host calls it.
std::filesystem::path ContentDownloads::PathOf(const File& file) const {
    return folder / (file.sha256 + std::filesystem::path(file.url).extension().string());
}

std::filesystem::path ContentDownloads::PartOf(const File& file) const {
    return folder / (file.sha256 + ".part");
}

std::int64_t ContentDownloads::MissingBytes(const File& file) const {
    if (SizeOf(PathOf(file)) == file.bytes) return 0;
    const auto download = fetching.find(file.sha256);
    const std::int64_t here =
        download == fetching.end() ? SizeOf(PartOf(file)) : download->second.earlier + download->second.received;
    // Never 0 here, since `Fetch` takes 0 for "here as a whole". A part of 5000 out of 5000 bytes
    // that was not checked yet still gives 1.
    return std::max<std::int64_t>(file.bytes - here, 1);
}

void ContentDownloads::Fetch(const File& file, const std::string& url,
                             std::function<void(const std::string& error)> done) {
    if (MissingBytes(file) == 0) return done({});
    if (BytesBelow(folder) + file.bytes > MOST_KEPT_BYTES) return done("there is no room for it");
    Download& download = fetching[file.sha256];
    // An entry with someone waiting has its request already, so a second caller only joins the
    // list.
    const bool isOnItsWay = !download.waiting.empty();
    download.waiting.push_back(std::move(done));
    if (isOnItsWay) return;

    // Sizes, ranges and the digest are all about the bytes of the file itself, so the host is
    // asked not to compress them.
    HttpRequest request{.url = url, .headers = {{"Accept-Encoding", "identity"}}};
    download.earlier = SizeOf(PartOf(file));
    // A part this long leaves nothing to ask for, and yet was never completed, so the file starts
    // anew.
    if (download.earlier >= file.bytes) {
        DropPart(file);
        download.earlier = 0;
    }
    // With 1000 bytes here, which are 0 to 999, "bytes=1000-" asks for the rest.
    if (download.earlier > 0) request.headers.emplace_back("Range", "bytes=" + std::to_string(download.earlier) + "-");
    request.onPart = [this, file](std::string_view part) { Take(file, part); };
    download.reply = http.Send(std::move(request));
    download.reply.OnDone([this, file] { End(file, fetching[file.sha256].reply.Result()); });
}

void ContentDownloads::MakeRoomFor(const ContentCatalogue& catalogue) const {
    std::set<std::string> digests;
    std::int64_t missing = 0;
    for (const auto& [address, file] : catalogue.files) {
        // Several addresses may name the same file, which takes its room only once.
        if (digests.insert(file.sha256).second) missing += MissingBytes(file);
    }
    if (BytesBelow(folder) + missing <= MOST_KEPT_BYTES) return;
    std::error_code ignored;
    for (const auto& entry : std::filesystem::directory_iterator(folder, ignored)) {
        // The stem of a part is its digest too, so parts of files that are no longer listed go as
        // well.
        const std::string digest = entry.path().stem().string();
        const bool isDownload = digest.size() == DIGEST_LENGTH;  // and no catalogue
        if (isDownload && !digests.contains(digest)) std::filesystem::remove(entry.path(), ignored);
    }
}

void ContentDownloads::Take(const File& file, std::string_view part) {
    Download& download = fetching[file.sha256];
    download.received += static_cast<std::int64_t>(part.size());
    // Only this attempt counts, without `earlier`: a host that ignores the range sends the whole
    // file again, which is no error.
    if (download.received > file.bytes) {
        download.reply.Release();
        DropPart(file);
        return End(file, {.error = "The reply is too long"});
    }
    // The bytes are copied because the job may run after the view has ended. Jobs run in the order
    // they were added, so pieces are appended as they came, and `Complete` runs after the last of
    // them.
    worker.Add([path = PartOf(file), bytes = std::string(part)] {
        std::error_code ignored;  // what cannot be written is missed at the end
        std::filesystem::create_directories(path.parent_path(), ignored);
        std::ofstream(path, std::ios::binary | std::ios::app) << bytes;
    });
}

void ContentDownloads::DropPart(const File& file) const {
    worker.Add([path = PartOf(file)] {
        std::error_code ignored;
        std::filesystem::remove(path, ignored);
    });
}

void ContentDownloads::End(const File& file, const HttpReply& reply) {
    // `earlier` is copied now, as the job must not look into `fetching`. A job must not throw
    // either, so a failure becomes a text.
    worker.Add([this, file, reply, earlier = fetching[file.sha256].earlier] {
        std::string error;
        try {
            Complete(file, reply, earlier);
        } catch (const std::exception& failure) {
            error = failure.what();
        }
        steps.Add([this, digest = file.sha256, error] {
            // The entry is taken out before anyone is told, so that a callback can ask for the
            // same file again and start a new request.
            const auto download = fetching.extract(digest);
            for (const auto& done : download.mapped().waiting)
                done(error);
        });
    });
}

void ContentDownloads::Complete(const File& file, const HttpReply& reply, std::int64_t earlier) const {
    const std::filesystem::path part = PartOf(file);
    if (!reply.error.empty()) throw std::runtime_error(reply.error);  // the part waits for the next attempt
    if (!reply.Succeeded()) {
        std::filesystem::remove(part);
        throw std::runtime_error("status " + std::to_string(reply.status));
    }
    std::string bytes = std::filesystem::exists(part) ? ReadFile(part) : std::string();
    // From here on a failure leaves no part, so the next attempt does not build on bytes with a
    // wrong digest.
    std::filesystem::remove(part);
    // Not every host can go on in the middle; this one has sent it all again.
    if (reply.status != PARTIAL_CONTENT) bytes.erase(0, static_cast<std::size_t>(earlier));
    if (ToHex(Sha256(bytes)) != file.sha256) throw std::runtime_error("the host has another file there");
    WriteFile(PathOf(file), bytes);
}

void ContentDownloads::Empty() {
    std::error_code ignored;
    std::filesystem::remove_all(folder, ignored);
}

}  // namespace zandrel
