#pragma once

#include <string>
#include <tuple>

namespace zandrel {

/// Who is signed in.
struct FirebaseUserInfo {
    std::string userID;
    std::string email;
    bool isAnonymous = false;
    bool isEmailVerified = false;
    std::string userName;  // once the account is loaded

    /// The same account in the same state; its name does not matter.
    bool operator==(const FirebaseUserInfo& other) const {
        return std::tie(userID, email, isAnonymous, isEmailVerified) ==
               std::tie(other.userID, other.email, other.isAnonymous, other.isEmailVerified);
    }
};

}  // namespace zandrel
