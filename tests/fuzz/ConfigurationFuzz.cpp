/*
 * Reads the input as a Configuration and, if that works, writes it, reads it again and writes it
 * once more; both writings must be the same bytes. The seeds are configurations filled through
 * reflection to different depths, so they need no list of the fields.
 */
#include <google/protobuf/stubs/logging.h>

#include "Configuration.pb.h"

#include "FuzzTarget.h"
#include "schema/ProtobufJson.h"

namespace zandrel {
namespace {

// Sets every field once, down to the given depth.
void Fill(google::protobuf::Message& message, int depth) {
    using Field = google::protobuf::FieldDescriptor;
    const google::protobuf::Reflection& access = *message.GetReflection();
    for (int i = 0; i < message.GetDescriptor()->field_count(); ++i) {
        const Field* field = message.GetDescriptor()->field(i);
        const bool many = field->is_repeated();
        // Types without a case of their own, such as 64-bit numbers, stay unset.
        switch (field->cpp_type()) {
            case Field::CPPTYPE_MESSAGE:
                // At depth 0 messages are left out, which also ends the recursion where a message
                // can contain itself.
                if (depth > 0) {
                    Fill(many ? *access.AddMessage(&message, field) : *access.MutableMessage(&message, field),
                         depth - 1);
                }
                break;
            case Field::CPPTYPE_STRING:
                many ? access.AddString(&message, field, "text") : access.SetString(&message, field, "text");
                break;
            case Field::CPPTYPE_ENUM:
                many ? access.AddEnumValue(&message, field, 1) : access.SetEnumValue(&message, field, 1);
                break;
            case Field::CPPTYPE_INT32:
                // In a plain int32 field -1 is written as a varint of ten bytes, the longest there
                // is.
                many ? access.AddInt32(&message, field, -1) : access.SetInt32(&message, field, -1);
                break;
            case Field::CPPTYPE_FLOAT:
                many ? access.AddFloat(&message, field, 0.5F) : access.SetFloat(&message, field, 0.5F);
                break;
            case Field::CPPTYPE_BOOL:
                many ? access.AddBool(&message, field, true) : access.SetBool(&message, field, true);
                break;
            default:
                break;
        }
    }
}

}  // namespace

std::vector<FuzzInput> MakeSeeds() {
    std::vector<FuzzInput> seeds;
    // Depth 0 sets only the plain fields; each further seed may reach one level deeper.
    for (int depth = 0; depth < 5; ++depth) {
        ::Configuration::Configuration configuration;
        Fill(configuration, depth);
        const std::string bytes = DeterministicBytes(configuration);
        seeds.emplace_back(bytes.begin(), bytes.end());
    }
    return seeds;
}

}  // namespace zandrel

int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    const google::protobuf::LogSilencer silence;  // every text that is not UTF-8 would be a line
    ::Configuration::Configuration configuration;
    if (!configuration.ParseFromArray(data, static_cast<int>(size))) return 0;
    // The first writing is the measure and not the input, which may hold the same fields in
    // another order.
    const std::string written = zandrel::DeterministicBytes(configuration);
    ::Configuration::Configuration again;
    zandrel::Require(again.ParseFromString(written), "what was written can't be read");
    zandrel::Require(zandrel::DeterministicBytes(again) == written, "reading changed the configuration");
    return 0;
}
