#include "schema/ProtobufJson.h"

#include <google/protobuf/io/coded_stream.h>
#include <google/protobuf/io/zero_copy_stream_impl_lite.h>
#include <google/protobuf/struct.pb.h>
#include <google/protobuf/util/json_util.h>
#include <stdexcept>
#include <string>

namespace zandrel {

namespace {

using google::protobuf::Descriptor;
using google::protobuf::EnumDescriptor;
using google::protobuf::FieldDescriptor;
using google::protobuf::Value;

[[noreturn]] void Refuse(const std::string& reason) {
    throw std::invalid_argument("JSON: " + reason);
}

void ParseInto(std::string_view json, google::protobuf::Message& message, bool ignoreUnknown) {
    google::protobuf::util::JsonParseOptions options;
    options.ignore_unknown_fields = ignoreUnknown;
    const auto status = google::protobuf::util::JsonStringToMessage({json.data(), json.size()}, &message, options);
    if (!status.ok()) Refuse(std::string(status.message()));
}

void CheckNames(const Descriptor& type, const Value& value);

void CheckNames(const FieldDescriptor& field, const Value& value) {
    if (const EnumDescriptor* names = field.enum_type()) {
        if (value.has_string_value() && !names->FindValueByName(value.string_value())) {
            Refuse("no " + names->name() + " is called " + value.string_value());
        }
    } else if (const Descriptor* type = field.message_type()) {
        CheckNames(*type, value);
    }
}

// The library forgives unknown names of values together with unknown members, and leaves the field at its default.
void CheckNames(const Descriptor& type, const Value& value) {
    if (!value.has_struct_value()) return;
    for (const auto& [name, member] : value.struct_value().fields()) {
        const FieldDescriptor* field = type.FindFieldByName(name);
        if (!field) continue;
        if (field->is_map()) {
            const FieldDescriptor* entryValue = field->message_type()->map_value();
            for (const auto& entry : member.struct_value().fields())
                CheckNames(*entryValue, entry.second);
        } else if (field->is_repeated()) {
            for (const Value& element : member.list_value().values())
                CheckNames(*field, element);
        } else {
            CheckNames(*field, member);
        }
    }
}

std::string DeterministicBytes(const google::protobuf::Message& message) {
    std::string bytes;
    {
        google::protobuf::io::StringOutputStream output(&bytes);
        google::protobuf::io::CodedOutputStream coded(&output);
        coded.SetSerializationDeterministic(true);
        message.SerializeToCodedStream(&coded);
    }
    return bytes;
}

}  // namespace

void ParseJson(std::string_view json, google::protobuf::Message& message, UnknownMembers unknownMembers) {
    if (unknownMembers == UnknownMembers::IGNORED) {
        Value value;
        ParseInto(json, value, false);
        CheckNames(*message.GetDescriptor(), value);
    }
    ParseInto(json, message, unknownMembers == UnknownMembers::IGNORED);
}

bool AreEqual(const google::protobuf::Message& a, const google::protobuf::Message& b) {
    return a.GetDescriptor() == b.GetDescriptor() && DeterministicBytes(a) == DeterministicBytes(b);
}

}  // namespace zandrel
