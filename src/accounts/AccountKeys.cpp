/*
 * Keeps the refresh tokens of one player in JSON files, one for each host, or in memory when there
 * is no folder. Open has to come first, as it chooses the file that reading and editing then use,
 * along with an older file named after the address alone. Keys in that older file are read before
 * the others and move to the host's own file one at a time, as Keep is called for their accounts.
 * Edits take a lock, read the file afresh, change the record and write it back.
 */
#include "accounts/AccountKeys.h"

#include <algorithm>
#include <cctype>
#include <chrono>
#include <system_error>
#include <thread>

#include "accounts/HttpCalls.h"
#include "core/Files.h"
#include "core/Format.h"
#include "core/LoggerBase.h"
#include "system/FileLock.h"

namespace zandrel {

namespace {

using Json = nlohmann::ordered_json;

AccountKey ReadKey(const Json& json) {
    return {Member(json, "refreshToken", std::string()), ReadUser(json)};
}

Json Describe(const AccountKey& key) {
    return {{"refreshToken", key.refreshToken},
            {"userID", key.user.userID},
            {"email", key.user.email},
            {"isAnonymous", key.user.isAnonymous},
            {"isEmailVerified", key.user.isEmailVerified}};
}

/// Any text as part of the name of a folder.
std::string PlainName(const std::string& text) {
    std::string name;
    for (const char letter : text)
        name += std::isalnum(static_cast<unsigned char>(letter)) ? letter : '-';
    return name;
}

/// Under a free name beside it, for who may still read something in it.
void PutAside(const std::filesystem::path& file) {
    // Takes the first free number: session.json.damaged1, then session.json.damaged2. Earlier
    // damaged files are thus kept.
    for (int number = 1;; ++number) {
        std::filesystem::path name = file;
        name += Format(".damaged{0}", number);
        if (std::filesystem::exists(name)) continue;
        std::error_code ignored;  // a file that cannot be moved is not overwritten either
        std::filesystem::rename(file, name, ignored);
        return;
    }
}

/// Another window of this player has it for a moment only.
void WaitFor(FileLock& lock) {
    // 200 tries with pauses of at least 1 ms: a window that holds on to the lock delays this one
    // by some 0.2 s instead of stopping it for good.
    constexpr int MOST_TRIES = 200;
    for (int attempt = 0; attempt < MOST_TRIES && !lock.TryLock(); ++attempt)
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
}

auto FindUser(std::vector<AccountKey>& keys, const std::string& userID) {
    return std::ranges::find_if(keys, [&](const AccountKey& key) { return key.user.userID == userID; });
}

}  // namespace

FirebaseUserInfo ReadUser(const Json& json) {
    return {.userID = Member(json, "userID", std::string()),
            .email = Member(json, "email", std::string()),
            .isAnonymous = Member(json, "isAnonymous", false),
            .isEmailVerified = Member(json, "isEmailVerified", false),
            .userName = {}};
}

// --- Hosts -----------------------------------------------------------------------------------------------------------

bool AccountKeys::Open(const Host& host) {
    // Set before the early return, since keys in memory are filed under the id and address of this
    // host.
    current = host;
    if (profile.empty()) return true;
    formerFile = (host.isOnThisMachine ? profile : profile / ("at-" + PlainName(host.address))) / "session.json";
    // A host without an id keeps the file of its address as its own. Emptying formerFile then
    // prevents Read from listing the same keys twice.
    file = host.id.empty() ? std::exchange(formerFile, {}) : FileOf(PlainName(host.id));
    if (host.id.empty() || host.isOnThisMachine) return true;

    // Exists once the player has said, through Trust(false), that the host at this address only
    // shares its id with another. That answer holds for later runs.
    const std::filesystem::path namesake = FileOf(PlainName(host.id + "-at-" + host.address));
    if (std::filesystem::exists(namesake)) {
        file = namesake;
        return true;
    }
    const Record record = ReadRecord(file);
    if (std::ranges::find(record.addresses, host.address) != record.addresses.end()) return true;
    // Keys from another address are at stake, so the player decides. The file already names their
    // record here, so the caller must not read keys before Trust. With no keys to give away, the
    // new address is simply noted.
    if (!record.keys.empty()) return false;
    Trust(true);
    return true;
}

void AccountKeys::Trust(bool hasMoved) {
    // Another host of the same id gets a file of its own; one that has moved adds its address to
    // the file it had.
    if (!hasMoved) file = FileOf(PlainName(current.id + "-at-" + current.address));
    Edit([this](Record& record) { record.addresses.push_back(current.address); });
}

// --- Keys ------------------------------------------------------------------------------------------------------------

std::vector<AccountKey> AccountKeys::Read() const {
    if (file.empty()) {
        const auto known = unkept.find({current.id, current.address});
        return known == unkept.end() ? std::vector<AccountKey>() : known->second.keys;
    }
    std::vector<AccountKey> keys = ReadRecord(formerFile).keys;
    const std::vector<AccountKey> own = ReadRecord(file).keys;
    keys.insert(keys.end(), own.begin(), own.end());
    return keys;
}

void AccountKeys::Keep(const AccountKey& key, bool isChosen) {
    // Read outside Edit, because it is another file than the one that Edit changes.
    std::vector<AccountKey> former = ReadRecord(formerFile).keys;
    const bool isFormer = FindUser(former, key.user.userID) != former.end();
    Edit([&](Record& record) {
        const auto known = FindUser(record.keys, key.user.userID);
        // A mere renewal stays in its place. With keys A and B, renewing B leaves A, B, while
        // choosing B gives B, A; a new guest C goes to the end.
        if (known != record.keys.end() && !isChosen) {
            *known = key;
            return;
        }
        if (known != record.keys.end()) record.keys.erase(known);
        record.keys.insert(isChosen || isFormer ? record.keys.begin() : record.keys.end(), key);
    });
    // Only after the host's own file is written: if that throws, the key still stands in the
    // former one.
    if (isFormer) RemoveFormer(key.user.userID);
}

void AccountKeys::Remove(const std::string& refreshToken) {
    std::string userID;
    // Whose key it is must be found before the edit, which erases the entry that tells it; the
    // former file is searched by user.
    for (const AccountKey& key : Read()) {
        if (key.refreshToken == refreshToken) userID = key.user.userID;
    }
    Edit([&](Record& record) {
        std::erase_if(record.keys, [&](const AccountKey& key) { return key.refreshToken == refreshToken; });
    });
    RemoveFormer(userID);
}

/// It stands in the host's own file now, or the player has signed out. Other keys may belong to another host that was
/// met at this address.
void AccountKeys::RemoveFormer(const std::string& userID) {
    Record former = ReadRecord(formerFile);
    const auto key = FindUser(former.keys, userID);
    if (key == former.keys.end()) return;
    former.keys.erase(key);
    if (former.keys.empty()) {
        std::filesystem::remove(formerFile);
    } else {
        WriteRecord(formerFile, former);
    }
}

// --- Files -----------------------------------------------------------------------------------------------------------

template <class Change>
void AccountKeys::Edit(Change change) {
    // The entry in memory is made by its first edit. No lock is needed, as no other window sees
    // it.
    if (file.empty()) return change(unkept[{current.id, current.address}]);
    FileLock lock(file.parent_path() / "session.lock");
    WaitFor(lock);
    // Read again under the lock, so that what another window has written since is not lost.
    Record record = ReadRecord(file);
    change(record);
    WriteRecord(file, record);
}

AccountKeys::Record AccountKeys::ReadRecord(const std::filesystem::path& from) const {
    std::error_code error;
    if (from.empty() || !std::filesystem::exists(from, error)) return {};
    const Json json = ReadJson(ReadFile(from));
    Record record;
    if (!json.is_object()) {
        // Moved away before anything is written, so that the next edit starts a new file instead
        // of replacing what is left of this one.
        logger.Error("AccountKeys: {0} is damaged and put aside", from.string());
        PutAside(from);
    } else if (json.contains("accounts")) {
        record.addresses = Member(json, "addresses", std::vector<std::string>());
        for (const Json& key : json["accounts"])
            record.keys.push_back(ReadKey(key));
    } else {
        record.keys.push_back(ReadKey(json));  // from before there could be several
    }
    // Members that are absent were filled with defaults, so an entry without a token gets this
    // far; it could not open any account.
    std::erase_if(record.keys, [](const AccountKey& key) { return key.refreshToken.empty(); });
    return record;
}

void AccountKeys::WriteRecord(const std::filesystem::path& to, const Record& record) {
    Json accounts = Json::array();
    for (const AccountKey& key : record.keys)
        accounts.push_back(Describe(key));
    // The folder first: nobody else may read the file while it is written either.
    std::error_code ignored;  // a folder of somebody else's, which has its own rights
    std::filesystem::create_directories(to.parent_path(), ignored);
    std::filesystem::permissions(to.parent_path(), std::filesystem::perms::owner_all, ignored);
    WriteFile(to, Json{{"addresses", record.addresses}, {"accounts", accounts}}.dump());
    // Unlike the calls for the folder, this one throws when the rights cannot be set.
    std::filesystem::permissions(to, std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
}

}  // namespace zandrel
