/*
 * Changes the part of a message that a path names, using protobuf reflection. A walk carries the
 * split path and the JSON, and goes down by one index into the path: a field name leads into a
 * message, and after a map or a list the next part is the key or the position. New content is
 * parsed into a fresh message before it is moved to its place. The entire walk runs on an empty
 * message first and on the real one afterwards.
 */
#include "schema/ProtobufReplace.h"

#include <google/protobuf/descriptor.h>
#include <google/protobuf/reflection.h>
#include <stdexcept>
#include <vector>

#include "core/Text.h"
#include "schema/ProtobufJson.h"

namespace zandrel {

namespace {

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;
using google::protobuf::Reflection;

// Copies the parts into strings, which the lookups by name and the error messages take.
std::vector<std::string> PartsOf(std::string_view path) {
    const std::vector<std::string_view> parts = Split(path, '/');
    return {parts.begin(), parts.end()};
}

template <class Number>
Number NumberIn(const std::string& text) {
    if (const auto number = ParseNumber<Number>(text)) return *number;
    throw std::invalid_argument("ProtobufReplace: \"" + text + "\" is no number that fits");
}

/// "SFixed32" for the schema's `sfixed32`.
std::string TypeName(const FieldDescriptor& field) {
    std::string name = field.type_name();
    const bool hasPrefix = name.starts_with("sint") || name.starts_with("sfixed") || name.starts_with("uint");
    // For uint32 letters 0 and 1 are raised, giving UInt32; for string letter 0 alone, giving
    // String.
    for (std::size_t letter = 0; letter <= (hasPrefix ? 1U : 0U); ++letter)
        name[letter] = static_cast<char>(name[letter] - 'a' + 'A');
    return name;
}

// The target is touched only after the JSON has been read, so a refusal leaves it as it was.
void ReplaceWhole(Message& target, std::string_view json) {
    const std::unique_ptr<Message> fresh(target.New());
    ParseJson(json, *fresh, UnknownMembers::IGNORED);
    target.GetReflection()->Swap(&target, fresh.get());
}

class Walk {
public:
    Walk(std::vector<std::string> pathParts, std::string_view newContent)
        : parts(std::move(pathParts)), json(newContent) {}

    // The index is that of the field name to look up in this message and must be below the number
    // of parts. Calls for deeper messages pass no handler.
    void ReplaceInMessage(Message& message, std::size_t index, const ProtobufReplace::ErrorHandler* onError) const {
        const FieldDescriptor* field = message.GetDescriptor()->FindFieldByName(parts[index]);
        if (!field) {
            if (onError && *onError) {
                (*onError)("Invalid path. Could not find field: " + parts[index] +
                           " on message: " + message.GetDescriptor()->full_name());
            }
            return;
        }
        // This return guarantees that the branches below have a next part to read at index + 1.
        if (index + 1 == parts.size()) return StoreField(message, *field);
        // A map is repeated too for protobuf, so it has to be asked about before lists, or its key
        // would be read as a position.
        if (field->is_map()) return ReplaceInMap(message, *field, index + 1);
        if (field->is_repeated()) return ReplaceInRepeated(message, *field, index + 1);
        if (field->cpp_type() != FieldDescriptor::CPPTYPE_MESSAGE) {
            throw std::invalid_argument("Field: " + field->full_name() +
                                        " was not of type FieldType.Message. It was: " + TypeName(*field));
        }
        ReplaceInMessage(*message.GetReflection()->MutableMessage(&message, field), index + 1, nullptr);
    }

private:
    // Handles the last name of a path. A message field takes the JSON as its own content; for a
    // plain field the JSON describes the message around it.
    void StoreField(Message& message, const FieldDescriptor& field) const {
        const Reflection& reflection = *message.GetReflection();
        if (field.is_repeated()) {
            throw std::invalid_argument("ProtobufReplace: " + field.full_name() +
                                        " can only be changed entry by entry");
        }
        if (field.cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE) {
            // GetMessage gives a default instance for a field that is not set, so the right type
            // can be made without creating the field before the JSON is accepted.
            const std::unique_ptr<Message> fresh(reflection.GetMessage(message, &field).New());
            ParseJson(json, *fresh, UnknownMembers::IGNORED);
            reflection.MutableMessage(&message, &field)->CopyFrom(*fresh);
            return;
        }
        const std::unique_ptr<Message> fresh(message.New());
        ParseJson(json, *fresh, UnknownMembers::IGNORED);
        // Takes over the named field alone: for isWaitingGame, other members of the JSON have no
        // effect. If the JSON lacks the field, the fresh message holds its default, and that is
        // what the target gets.
        reflection.SwapFields(&message, fresh.get(), {&field});
    }

    // Reflection shows a map as a list of entries. A new key is appended, which makes it an entry of the map.
    void ReplaceInMap(Message& message, const FieldDescriptor& field, std::size_t index) const {
        const FieldDescriptor* keyField = field.message_type()->map_key();
        const FieldDescriptor* valueField = field.message_type()->map_value();
        if (valueField->cpp_type() != FieldDescriptor::CPPTYPE_MESSAGE) {
            throw std::invalid_argument("ProtobufReplace: the values of " + field.full_name() + " are no messages");
        }
        const Reflection& reflection = *message.GetReflection();
        // A detached entry that carries just the key. It serves as the pattern for the search and,
        // if nothing matches, as the content of the new entry. A key that does not fit its type
        // throws here, before the map is changed.
        const std::unique_ptr<Message> wanted(
            google::protobuf::MessageFactory::generated_factory()->GetPrototype(field.message_type())->New());
        SetKey(*wanted, *keyField, parts[index]);
        Message* entry = nullptr;
        // Compares entry by entry, so the cost grows with the size of the map. The loop ends at
        // the first match.
        for (int i = 0; i < reflection.FieldSize(message, &field) && !entry; ++i) {
            Message* candidate = reflection.MutableRepeatedMessage(&message, &field, i);
            if (HasSameKey(*candidate, *wanted, *keyField)) entry = candidate;
        }
        if (!entry) {
            entry = reflection.AddMessage(&message, &field);
            entry->CopyFrom(*wanted);
        }
        // The index still points at the key. For shopItemStates/Sword/purchaseCount it is 1, and
        // ReplaceInElement goes on with part 2 in the value of Sword.
        ReplaceInElement(*entry->GetReflection()->MutableMessage(entry, valueField), index);
    }

    void ReplaceInRepeated(Message& message, const FieldDescriptor& field, std::size_t index) const {
        const int position = NumberIn<int>(parts[index]);
        if (position < 0 || position >= ProtobufReplace::LONGEST_LIST) {
            throw std::invalid_argument("ProtobufReplace: no position " + parts[index] + " in " + field.full_name());
        }
        if (field.cpp_type() != FieldDescriptor::CPPTYPE_MESSAGE) {
            throw std::invalid_argument("ProtobufReplace: the elements of " + field.full_name() + " are no messages");
        }
        const Reflection& reflection = *message.GetReflection();
        // Position 2 in an empty list adds three elements, 0 to 2, the first two with default
        // content. The checks of range and type stand above, so a refused path adds nothing to
        // this list.
        while (reflection.FieldSize(message, &field) <= position)
            reflection.AddMessage(&message, &field);
        ReplaceInElement(*reflection.MutableRepeatedMessage(&message, &field, position), index);
    }

    // Shared by maps and lists. If the key or position was the last part, the element is replaced
    // as a whole; otherwise the next part is a field name in it.
    void ReplaceInElement(Message& element, std::size_t index) const {
        if (index + 1 == parts.size()) return ReplaceWhole(element, json);
        ReplaceInMessage(element, index + 1, nullptr);
    }

    static void SetKey(Message& entry, const FieldDescriptor& keyField, const std::string& text) {
        const Reflection& reflection = *entry.GetReflection();
        switch (keyField.type()) {
            case FieldDescriptor::TYPE_STRING:
                return reflection.SetString(&entry, &keyField, text);
            case FieldDescriptor::TYPE_BOOL:
                return reflection.SetBool(&entry, &keyField, text == "true");
            case FieldDescriptor::TYPE_INT32:
                return reflection.SetInt32(&entry, &keyField, NumberIn<std::int32_t>(text));
            case FieldDescriptor::TYPE_UINT32:
                return reflection.SetUInt32(&entry, &keyField, NumberIn<std::uint32_t>(text));
            case FieldDescriptor::TYPE_INT64:
                return reflection.SetInt64(&entry, &keyField, NumberIn<std::int64_t>(text));
            case FieldDescriptor::TYPE_UINT64:
                return reflection.SetUInt64(&entry, &keyField, NumberIn<std::uint64_t>(text));
            // Key types such as sint32 or fixed64 end here, although the comparison below could
            // handle them by their C++ type.
            default:
                throw std::invalid_argument("Did not implement " + TypeName(keyField) + " conversion.");
        }
    }

    static bool HasSameKey(const Message& a, const Message& b, const FieldDescriptor& keyField) {
        const Reflection& reflection = *a.GetReflection();
        switch (keyField.cpp_type()) {
            case FieldDescriptor::CPPTYPE_STRING:
                return reflection.GetString(a, &keyField) == reflection.GetString(b, &keyField);
            case FieldDescriptor::CPPTYPE_BOOL:
                return reflection.GetBool(a, &keyField) == reflection.GetBool(b, &keyField);
            case FieldDescriptor::CPPTYPE_INT32:
                return reflection.GetInt32(a, &keyField) == reflection.GetInt32(b, &keyField);
            case FieldDescriptor::CPPTYPE_UINT32:
                return reflection.GetUInt32(a, &keyField) == reflection.GetUInt32(b, &keyField);
            case FieldDescriptor::CPPTYPE_INT64:
                return reflection.GetInt64(a, &keyField) == reflection.GetInt64(b, &keyField);
            default:
                // Of the key types that SetKey lets through, only uint64 is left for this branch.
                return reflection.GetUInt64(a, &keyField) == reflection.GetUInt64(b, &keyField);
        }
    }

    std::vector<std::string> parts;
    // A view: the caller's text must outlive the walk.
    std::string_view json;
};

}  // namespace

std::unique_ptr<google::protobuf::Message> ProtobufReplace::Replace(google::protobuf::Message& destination,
                                                                    std::string_view path, std::string_view json,
                                                                    const ErrorHandler& onError) {
    // The destination serves only as the model for the type here; the caller has to take the
    // returned message.
    if (path.empty()) {
        std::unique_ptr<Message> fresh(destination.New());
        ParseJson(json, *fresh, UnknownMembers::IGNORED);
        return fresh;
    }
    const Walk walk(PartsOf(path), json);
    // Whatever is wrong with the path or the JSON shows on an empty message, and the destination stays whole.
    const std::unique_ptr<Message> rehearsal(destination.New());
    // Only the rehearsal gets the handler, so an unknown first name is reported once, and not
    // again by the second walk.
    walk.ReplaceInMessage(*rehearsal, 0, &onError);
    walk.ReplaceInMessage(destination, 0, nullptr);
    return nullptr;
}

}  // namespace zandrel
