/*
 * Turns records into JSON text and back by letting each record's Describe drive a field writer or
 * reader. Both reading functions go through Read, and differ only in which members they let
 * JsonFieldReader take.
 */
#include "protocol/Json.h"

#include "core/Names.h"
#include "protocol/JoinRoomRequest.h"
#include "protocol/JoinRoomResponse.h"
#include "protocol/MatchReport.h"
#include "protocol/UpdateEvent.h"
#include "protocol/codec/JsonFieldReader.h"
#include "protocol/codec/JsonFieldWriter.h"
#include "protocol/events/PlayerMatchResult.h"

namespace zandrel {

template <class Record>
std::string ToJson(const Record& record) {
    nlohmann::ordered_json object;
    if constexpr (EventContent<Record>) {
        // Set before the record's own fields are merged in, because an ordered object keeps
        // insertion order and these two must lead.
        object["type"] = static_cast<std::int32_t>(EVENT_TYPE<Record>);
        object["eventID"] = 0;
    }
    object.update(JsonFieldWriter::Write(record));
    // Compact output on one line; invalid UTF-8 is replaced, where the default handler would
    // throw.
    return object.dump(-1, ' ', false, nlohmann::ordered_json::error_handler_t::replace);
}

namespace {

template <class Record>
Record Read(std::string_view text, JsonFieldReader::Members members) {
    // Checked before parsing, so that an oversized text costs no parse.
    if (text.size() > MAX_JSON_BYTES) {
        throw ProtocolError(Format("{0}: {1} bytes are too many", CLASS_NAME<Record>, text.size()));
    }
    try {
        const nlohmann::json object = nlohmann::json::parse(RepairText(text));
        if (!object.is_object()) throw ProtocolError(Format("an object is needed, not a {0}", object.type_name()));
        Record record;
        JsonFieldReader fields(object, members);
        Record::Describe(fields, record);
        return record;
    } catch (const std::exception& error) {
        // Errors of the parser and of the fields leave here as one type, with the record's name in
        // front.
        throw ProtocolError(Format("{0}: {1}", CLASS_NAME<Record>, error.what()));
    }
}

}  // namespace

template <class Record>
Record FromJson(std::string_view text) {
    return Read<Record>(text, JsonFieldReader::Members::OF_ANSWERS);
}

PlayerMatchResult ReadMatchReport(std::string_view json) {
    return Read<PlayerMatchResult>(json, JsonFieldReader::Members::ALL);
}

// The templates are defined only in this file, so a further record needs a row below or it will
// not link.
#define JSON_FORM(name)                       \
    template std::string ToJson(const name&); \
    template name FromJson<name>(std::string_view);

JSON_FORM(PlayerMatchResult)
JSON_FORM(PlayerProperties)
JSON_FORM(RoomProperties)
JSON_FORM(RoomData)
JSON_FORM(ConnectionProperties)
JSON_FORM(JoinRoomRequest)
JSON_FORM(JoinRoomResponse)

}  // namespace zandrel
