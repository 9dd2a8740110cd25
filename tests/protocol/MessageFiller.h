/*
 * Builds messages for tests out of a stream of numbers. Make hands the filler to the Describe of a
 * message, which calls it back for each field, and records, lists and events lead to further
 * calls. Each value draws from the same source in the order of description, so the same numbers
 * give the same message.
 */
#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "protocol/Events.h"
#include "protocol/UpdateEvent.h"
#include "protocol/codec/WireType.h"

namespace zandrel {

/// Fills every field that travels with the next of the given numbers, lists with up to three elements.
class MessageFiller {
public:
    using Numbers = std::function<std::uint32_t()>;

    explicit MessageFiller(Numbers source) : next(std::move(source)) {}

    template <class Message>
    Message Make() {
        Message message;
        Message::Describe(*this, message);
        return message;
    }

    // The list comes from the same include as the branches in MakeEvent, so a new kind of event
    // reaches both.
    static const std::vector<UpdateEventType>& EventTypes() {
        static const std::vector<UpdateEventType> types = {
#define EVENT_KIND(number, name) UpdateEventType::name,
#include "protocol/EventKinds.inc"
#undef EVENT_KIND
        };
        return types;
    }

    UpdateEvent MakeEvent(UpdateEventType type) {
        // Drawn before the event is made, so that the id takes the first number and the fields
        // take those after it.
        const std::uint32_t eventID = next();
#define EVENT_KIND(number, name) \
    if (type == UpdateEventType::name) return {Make<name>(), eventID};
#include "protocol/EventKinds.inc"
#undef EVENT_KIND
        // A type that isn't among the kinds gives an empty event.
        return {};
    }

    void operator()(const char*, bool& value) {
        value = next() % 2 == 1;
    }
    void operator()(const char*, WireRecord auto& record) {
        record.Describe(*this, record);
    }
    void operator()(const char*, UpdateEvent& event) {
        event = MakeEvent(EventTypes()[next() % EventTypes().size()]);
    }
    void operator()(const char* name, WireList auto& list) {
        // One number sets the length, from 0 to 3, and the elements draw theirs afterwards.
        list.resize(next() % 4);
        for (auto& element : list)
            (*this)(name, element);
    }
    template <class Value>
    requires WireNumber<Value> || WireEnum<Value>
    void operator()(const char*, Value& value) {
        // The cast keeps the low bits when the type is narrower: 70000 becomes 4464 in 16 bits.
        value = static_cast<Value>(next());
    }
    void Varint(const char*, std::uint32_t& value) {
        value = next();
    }
    void Text(const char*, std::string& text, std::size_t maxBytes) {
        // The number is the length, cut to what the field allows.
        text.assign(std::min<std::size_t>(next(), maxBytes), 'a');
    }
    void Secret(const char* name, std::string& text, std::size_t maxBytes) {
        Text(name, text, maxBytes);
    }
    void Byte(const char*, int& count) {
        count = static_cast<std::uint8_t>(next());
    }
    void Ushort(const char*, auto& count) {
        count = static_cast<std::uint16_t>(next());
    }
    // What doesn't travel keeps its default and draws no number.
    void Local(const char*, auto&) {}

    static constexpr int version = ALL_FIELDS;

private:
    Numbers next;
};

}  // namespace zandrel
