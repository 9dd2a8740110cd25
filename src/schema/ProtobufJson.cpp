/*
 * Turns JSON into protobuf messages, and messages into bytes that can be compared. The JSON is
 * parsed into a tree, which the sieve walks side by side with the message's descriptor, dropping
 * or refusing what does not fit; protobuf then reads the text dumped from that tree. Errors of
 * both libraries leave as one exception type.
 */
#include "schema/ProtobufJson.h"

#include <google/protobuf/io/coded_stream.h>
#include <google/protobuf/io/zero_copy_stream_impl_lite.h>
#include <google/protobuf/util/json_util.h>
#include <nlohmann/json.hpp>
#include <stdexcept>

namespace zandrel {

namespace {

using google::protobuf::Descriptor;
using google::protobuf::EnumDescriptor;
using google::protobuf::FieldDescriptor;
using Json = nlohmann::json;

[[noreturn]] void Refuse(const std::string& reason) {
    throw std::invalid_argument("JSON: " + reason);
}

/// Takes a document apart before the library sees it, which reads members that it does not know again at each depth,
/// and forgives an unknown name of a value, one object in the place of a list, and "true" as a text.
class Sieve {
public:
    explicit Sieve(UnknownMembers treatment) : unknownMembers(treatment) {}

    // Recurses by way of CleanMember and CleanElement. A value that is no object passes unchanged,
    // so a number in the place of a message is left for protobuf to judge.
    void Clean(const Descriptor& type, Json& value) const {
        if (!value.is_object()) return;
        for (auto member = value.begin(); member != value.end();) {
            // Matches the names declared in the schema; a JSON name that protobuf derives from one
            // counts as unknown when it differs.
            const FieldDescriptor* field = type.FindFieldByName(member.key());
            if (!field) {
                if (unknownMembers == UnknownMembers::REFUSED) Refuse("unknown member " + member.key());
                // Erasing gives the iterator to the next member, so this branch must not step on
                // as well.
                member = value.erase(member);
                continue;
            }
            if (!member->is_null()) CleanMember(*field, *member);
            ++member;
        }
    }

private:
    void CleanMember(const FieldDescriptor& field, Json& value) const {
        // A map field also counts as repeated. It is tested first, or its JSON object would be
        // refused as no list.
        if (field.is_map()) {
            for (Json& entry : value)
                CleanElement(*field.message_type()->map_value(), entry);
        } else if (field.is_repeated()) {
            if (!value.is_array()) Refuse(field.name() + " is a list");
            for (Json& element : value)
                CleanElement(field, element);
        } else {
            CleanElement(field, value);
        }
    }

    void CleanElement(const FieldDescriptor& field, Json& value) const {
        if (const EnumDescriptor* names = field.enum_type()) {
            if (value.is_string() && !names->FindValueByName(value.get<std::string>())) {
                Refuse("no " + names->name() + " is called " + value.get<std::string>());
            }
        } else if (const Descriptor* type = field.message_type()) {
            if (value.is_array()) Refuse(field.name() + " is no list");
            Clean(*type, value);
        } else if (value.is_structured()) {
            Refuse(field.name() + " is no " + value.type_name());
        } else if (field.type() == FieldDescriptor::TYPE_BOOL && value.is_string()) {
            Refuse(field.name() + " is no text");
        }
    }

    const UnknownMembers unknownMembers;
};

}  // namespace

void ParseJson(std::string_view json, google::protobuf::Message& message, UnknownMembers unknownMembers) {
    std::string known;
    try {
        Json document = Json::parse(json);
        if (!document.is_object()) Refuse("no object");
        Sieve(unknownMembers).Clean(*message.GetDescriptor(), document);
        known = document.dump();
    } catch (const Json::exception& error) {
        // Refusals thrown inside the block are no Json::exception and pass this handler with their
        // own text.
        Refuse(error.what());
    }
    const auto status = google::protobuf::util::JsonStringToMessage(known, &message);
    if (!status.ok()) Refuse(std::string(status.message()));
}

std::string DeterministicBytes(const google::protobuf::Message& message) {
    std::string bytes;
    {
        // The block ends both streams before the return: the coded stream gives back its unused
        // buffer in its destructor, and until then the string may be too long.
        google::protobuf::io::StringOutputStream output(&bytes);
        google::protobuf::io::CodedOutputStream coded(&output);
        coded.SetSerializationDeterministic(true);
        message.SerializeToCodedStream(&coded);
    }
    return bytes;
}

bool AreEqual(const google::protobuf::Message& a, const google::protobuf::Message& b) {
    // Empty messages of two types both give no bytes, so the types are compared as well.
    return a.GetDescriptor() == b.GetDescriptor() && DeterministicBytes(a) == DeterministicBytes(b);
}

}  // namespace zandrel
