#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <utility>

#include "protocol/UpdateEventType.h"

namespace zandrel {

class ByteBuffer;
struct ReadCursor;
struct WriteCursor;

#define EVENT_KIND(number, name) struct name;
#include "protocol/EventKinds.inc"
#undef EVENT_KIND

/// The number of each event struct.
template <class Event>
inline constexpr UpdateEventType EVENT_TYPE = UpdateEventType::UpdateEvent;
#define EVENT_KIND(number, name) \
    template <>                  \
    inline constexpr UpdateEventType EVENT_TYPE<name> = UpdateEventType::name;
#include "protocol/EventKinds.inc"
#undef EVENT_KIND

template <class Event>
concept EventContent = (EVENT_TYPE<Event> != UpdateEventType::UpdateEvent);

/// An event on its way to one receiver. The content is frozen when the event is made and shared by all copies, so that
/// sending it to fifty players costs each of them a number and a pointer:
///
///     const UpdateEvent event = PlayerLeaveEvent{.serverObjectID = id, .name = name};
///     for (Player& player : players) player.Send(event);  // which copies it and numbers its own copy
class UpdateEvent {
public:
    UpdateEvent() = default;

    template <EventContent Event>
    UpdateEvent(Event content, std::uint32_t number = 0);

    UpdateEventType Type() const { return type; }

    /// The content, or none when the event is of another kind. Lives as long as any copy of the event.
    template <EventContent Event>
    const Event* As() const {
        return type == EVENT_TYPE<Event> ? &static_cast<const Frozen<Event>*>(content.get())->event : nullptr;
    }

    /// These include the type number in front.
    static UpdateEvent ReadFrom(ByteBuffer& buffer, int version);
    int WriteTo(ByteBuffer& buffer, int version) const;
    int CalculateSize(int version) const;
    std::string ToString() const;

    /// Counts 1, 2, 3 … for each receiver; 0 for an event that is not sent again when it gets lost.
    std::uint32_t eventID = 0;

private:
    // Inside a packet. They return the place behind the event.
    friend class FieldReader;
    friend class FieldWriter;
    const std::uint8_t* ReadFrom(ReadCursor bytes, int version);
    std::uint8_t* WriteTo(WriteCursor room, int version) const;

    struct Kind;
    struct Content {
        // The bytes of the fields, for the version that was asked for last. All copies belong to one thread.
        mutable int version = -1;
        mutable int size = 0;
    };
    template <class Event>
    struct Frozen : Content {
        Frozen() = default;
        explicit Frozen(Event frozen) : event(std::move(frozen)) {}
        Event event;
    };

    UpdateEventType type = UpdateEventType::UpdateEvent;
    std::shared_ptr<const Content> content;  // none for a type without content
};

}  // namespace zandrel
