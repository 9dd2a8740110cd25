#pragma once

#include <string>

#include "backend/Request.h"

namespace zandrel {

class Office;
struct Room;

// What players write to each other: channels among the values by path, "chat/<category>/<id>". Each has its members,
// and each of its records the name of whoever wrote it. Only who is old enough and has a name belongs to any.

/// Of the match in this room; whoever joins may chat there until a day after it.
std::string MatchChannelOf(const Room& room);
void AdmitToMatchChat(Office& office, const std::string& uid, const Room& room);

bool MayReadChat(Office& office, const std::string& uid, const std::string& path);
/// Answers the new record's key. Throws a `RequestError` for who may not write there, or not so often.
std::string AddChatRecord(Office& office, const std::string& uid, const std::string& path, const Json& record);
/// The record after so many that were said before it, for who has to judge it. Empty when there is no such record.
Json QuoteChat(Office& office, const std::string& path, const std::string& key, std::int64_t numBefore);

void DeleteChatOf(Office& office, const std::string& uid);
/// Forgets what is old.
void TidyChat(Office& office);

}  // namespace zandrel
