/*
 * Fills a protobuf message by reflection, so that one of our messages can be compared with what
 * protobuf makes of the same content. A record's Describe calls this class with the name and value
 * of one field after another; the name finds the protobuf field, and the type of the value picks
 * the overload of Set. Nested records and events get a filler of their own on the nested message,
 * so the descent follows the structure of the data.
 */
#pragma once

#include <google/protobuf/message.h>
#include <string>

#include "core/Names.h"
#include "protocol/Events.h"
#include "protocol/UpdateEvent.h"
#include "protocol/codec/WireType.h"

namespace zandrel {

/// Copies the fields of one of our messages into the protobuf message whose fields have the same names.
class ReferenceFiller {
public:
    // Keeps a reference only: the target has to outlive the filler.
    ReferenceFiller(google::protobuf::Message& target, int clientVersion) : version(clientVersion), message(target) {}

    void operator()(const char* name, const auto& value) { Set(*Field(name), value); }
    void Varint(const char* name, std::uint32_t value) { Set(*Field(name), value); }
    // The size that comes with a text is ignored here, and a secret is written like any other
    // text.
    void Text(const char* name, const std::string& text, std::size_t) { Set(*Field(name), text); }
    void Secret(const char* name, const std::string& text, std::size_t) { Set(*Field(name), text); }
    void Byte(const char* name, int count) { Set(*Field(name), count); }
    void Ushort(const char* name, int count) { Set(*Field(name), count); }
    // Takes the call and writes nothing, so the protobuf message needs no field of that name.
    void Local(const char*, const auto&) {}

    const int version;

private:
    using Descriptor = google::protobuf::FieldDescriptor;

    // Null for an unknown name, and the callers dereference the result: each name that reaches
    // this has to exist in the protobuf message, spelled the same.
    const Descriptor* Field(const char* name) const { return message.GetDescriptor()->FindFieldByName(name); }
    const google::protobuf::Reflection& Access() const { return *message.GetReflection(); }

    // Not a template, so it wins for a string even where a template would fit equally well.
    void Set(const Descriptor& field, const std::string& text) { Access().SetString(&message, &field, text); }
    template <class Number>
    requires std::is_arithmetic_v<Number> || std::is_enum_v<Number>
    void Set(const Descriptor& field, Number value) {
        // The field's declaration decides, not the value: in a repeated field a number is
        // appended, in a single one it replaces what was there.
        const bool add = field.is_repeated();
        switch (field.cpp_type()) {
            case Descriptor::CPPTYPE_FLOAT:
                return Access().SetFloat(&message, &field, static_cast<float>(value));
            case Descriptor::CPPTYPE_BOOL:
                return Access().SetBool(&message, &field, static_cast<bool>(value));
            case Descriptor::CPPTYPE_UINT32:
                return add ? Access().AddUInt32(&message, &field, static_cast<std::uint32_t>(value))
                           : Access().SetUInt32(&message, &field, static_cast<std::uint32_t>(value));
            default:
                return add ? Access().AddInt32(&message, &field, static_cast<std::int32_t>(value))
                           : Access().SetInt32(&message, &field, static_cast<std::int32_t>(value));
        }
    }
    // The elements are set one by one on the same field, which appends if it is repeated: five
    // records become five nested messages. An empty list leaves the field untouched.
    void Set(const Descriptor& field, const WireList auto& list) {
        for (const auto& element : list)
            Set(field, element);
    }
    void Set(const Descriptor& field, const WireRecord auto& record) {
        // The nested message belongs to the outer one. Asking for it already marks a single field
        // as present, even if the record then writes nothing into it.
        google::protobuf::Message* nested =
            field.is_repeated() ? Access().AddMessage(&message, &field) : Access().MutableMessage(&message, &field);
        ReferenceFiller fields(*nested, version);
        record.Describe(fields, record);
    }
    // Adds a message for the frame of the event, with the number in it, and puts the content in a
    // field of that same message.
    void Set(const Descriptor& field, const UpdateEvent& event) {
        google::protobuf::Message* framed = Access().AddMessage(&message, &field);
        ReferenceFiller fields(*framed, version);
        fields("eventID", event.eventID);
// Becomes one test for each kind in the included list; only where As returns a pointer is the
// content written.
#define EVENT_KIND(number, name) \
    if (const name* content = event.As<name>()) fields.SetContent(*content);
#include "protocol/EventKinds.inc"
#undef EVENT_KIND
    }
    // An event does not say which field it belongs in, so the field is found by the name of its
    // message type, which has to equal the name of our class. The choices are those of the first
    // oneof of the message; if none fits, nothing is written.
    template <class Event>
    void SetContent(const Event& event) {
        const google::protobuf::OneofDescriptor* contents = message.GetDescriptor()->oneof_decl(0);
        for (int i = 0; i < contents->field_count(); ++i) {
            if (contents->field(i)->message_type()->name() == CLASS_NAME<Event>) Set(*contents->field(i), event);
        }
    }

    google::protobuf::Message& message;
};

}  // namespace zandrel
