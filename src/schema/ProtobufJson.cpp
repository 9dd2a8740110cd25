#include "schema/ProtobufJson.h"

#include <google/protobuf/io/coded_stream.h>
#include <google/protobuf/io/zero_copy_stream_impl_lite.h>
#include <google/protobuf/struct.pb.h>
#include <google/protobuf/util/json_util.h>
#include <stdexcept>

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

void Check(const Descriptor& type, const Value& value);

void Check(const FieldDescriptor& field, const Value& value) {
    if (const EnumDescriptor* names = field.enum_type()) {
        if (value.has_string_value() && !names->FindValueByName(value.string_value())) {
            Refuse("no " + names->name() + " is called " + value.string_value());
        }
    } else if (const Descriptor* type = field.message_type()) {
        Check(*type, value);
    } else if (field.type() == FieldDescriptor::TYPE_BOOL && value.has_string_value()) {
        Refuse(field.name() + " is no text");
    }
}

// What the library forgives: an unknown name of a value, which would become another value, one object in the place of
// a list, and "true" as a text.
void Check(const Descriptor& type, const Value& value) {
    if (!value.has_struct_value()) return;
    for (const auto& [name, member] : value.struct_value().fields()) {
        const FieldDescriptor* field = type.FindFieldByName(name);
        if (!field || member.has_null_value()) continue;
        if (field->is_map()) {
            const FieldDescriptor* entryValue = field->message_type()->map_value();
            for (const auto& entry : member.struct_value().fields())
                Check(*entryValue, entry.second);
        } else if (field->is_repeated()) {
            if (!member.has_list_value()) Refuse(name + " is a list");
            for (const Value& element : member.list_value().values())
                Check(*field, element);
        } else {
            Check(*field, member);
        }
    }
}

}  // namespace

void ParseJson(std::string_view json, google::protobuf::Message& message, UnknownMembers unknownMembers) {
    Value document;
    ParseInto(json, document, false);
    Check(*message.GetDescriptor(), document);
    ParseInto(json, message, unknownMembers == UnknownMembers::IGNORED);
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

bool AreEqual(const google::protobuf::Message& a, const google::protobuf::Message& b) {
    return a.GetDescriptor() == b.GetDescriptor() && DeterministicBytes(a) == DeterministicBytes(b);
}

}  // namespace zandrel
