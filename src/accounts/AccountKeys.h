#pragma once

#include <filesystem>
#include <map>
#include <nlohmann/json.hpp>
#include <string>
#include <utility>
#include <vector>

#include "accounts/FirebaseUserInfo.h"

namespace zandrel {

class LoggerBase;

/// As sessions and files describe who somebody is.
FirebaseUserInfo ReadUser(const nlohmann::ordered_json& json);

/// What opens an account again, and whose it is.
struct AccountKey {
    std::string refreshToken;
    FirebaseUserInfo user;
};

/// The keys that one player has on this machine, by the host that gave them. Hosts are told apart by their own lasting
/// ids, and only those without one by their addresses. All windows of a player share the files, which nobody else can
/// read, and which lose a key only when the player wants that. Everything here throws when a file can be neither read
/// nor written; a damaged one is put aside.
class AccountKeys {
public:
    /// Without a folder they last as long as this does.
    AccountKeys(std::filesystem::path playerFolder, LoggerBase& log) : profile(std::move(playerFolder)), logger(log) {}

    struct Host {
        std::string id;  // empty: it has none
        std::string address;
        bool isOnThisMachine = false;

        bool operator==(const Host&) const = default;
    };
    /// Whose keys are meant from now on. False when a host of this id is known, but from another address: until `Trust`
    /// has the player's word, it gets no key.
    bool Open(const Host& host);
    /// The host has moved to its new address, or is another one that calls itself the same.
    void Trust(bool hasMoved);

    /// In the order in which they are to be tried: accounts that the player has chosen, then guests, the oldest before
    /// those that were made meanwhile.
    std::vector<AccountKey> Read() const;
    /// In place of the account's former key. A chosen one comes first.
    void Keep(const AccountKey& key, bool isChosen);
    void Remove(const std::string& refreshToken);

private:
    struct Record {
        std::vector<std::string> addresses;  // where the host was met
        std::vector<AccountKey> keys;
    };

    std::filesystem::path FileOf(const std::string& host) const { return profile / "hosts" / host / "session.json"; }
    Record ReadRecord(const std::filesystem::path& from) const;
    static void WriteRecord(const std::filesystem::path& to, const Record& record);
    template <class Change>
    void Edit(Change change);
    void RemoveFormer(const std::string& userID);

    std::filesystem::path profile;
    LoggerBase& logger;
    Host current;
    std::filesystem::path file;        // of the host
    std::filesystem::path formerFile;  // of its address, from before hosts had ids
    /// Where there is no folder, and before a host was met: by the id and the address of the host.
    std::map<std::pair<std::string, std::string>, Record> unkept;
};

}  // namespace zandrel
