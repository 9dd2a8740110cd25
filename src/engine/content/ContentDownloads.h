#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "core/Pending.h"
#include "engine/content/ContentCatalogue.h"
#include "system/net/HttpClient.h"

namespace zandrel {

class ContentWorker;

/// What was fetched from a host, kept on this machine. A file that breaks off goes on from there, also in a later run.
class ContentDownloads {
public:
    using File = ContentCatalogue::File;

    /// Results are told as steps.
    ContentDownloads(std::filesystem::path folderPath, HttpClient& httpClient, ContentWorker& fileWorker,
                     Arrivals& tellsBy)
        : folder(std::move(folderPath)), http(httpClient), worker(fileWorker), steps(tellsBy) {}

    /// Where a file lies once it is here as a whole.
    std::filesystem::path PathOf(const File& file) const;
    /// What has still to come of it.
    std::int64_t MissingBytes(const File& file) const;

    /// Calls back with an error, or with an empty text: at once for a file that is here. Whoever asks for one that is
    /// on its way shares it.
    void Fetch(const File& file, const std::string& url, std::function<void(const std::string& error)> done);
    /// Lets go of what the catalogue does not name, if there is no room for all that it does.
    void MakeRoomFor(const ContentCatalogue& catalogue) const;
    void Empty();

    const std::filesystem::path folder;

private:
    struct Download {
        Pending<HttpReply> reply;
        std::int64_t earlier = 0;  // bytes that an earlier attempt has left
        std::int64_t received = 0;
        std::vector<std::function<void(const std::string& error)>> waiting;
    };

    std::filesystem::path PartOf(const File& file) const;
    void Take(const File& file, std::string_view part);
    void DropPart(const File& file) const;
    void End(const File& file, const HttpReply& reply);
    void Complete(const File& file, const HttpReply& reply, std::int64_t earlier) const;

    HttpClient& http;
    ContentWorker& worker;
    Arrivals& steps;
    std::map<std::string, Download> fetching;  // by digest
};

}  // namespace zandrel
