/*
 * Carries events of many struct types behind one class. An UpdateEvent holds a type number and a
 * shared, untyped content; the Kind row for that number holds the functions that know the struct.
 * EventKinds.inc produces both the rows and the constructors, so one list keeps them in step.
 * Reading picks the row by the number on the wire, while writing, measuring and printing pick it
 * by the stored type, so type and content must always be set together.
 */
#include "protocol/UpdateEvent.h"

#include "core/Format.h"
#include "core/KindTable.h"
#include "core/Names.h"
#include "protocol/Events.h"
#include "protocol/ProtocolError.h"
#include "protocol/codec/FieldMeasurer.h"
#include "protocol/codec/FieldPrinter.h"
#include "protocol/codec/FieldReader.h"
#include "protocol/codec/FieldWriter.h"

namespace zandrel {

/// What can be done with the content of one kind of event.
struct UpdateEvent::Kind {
    template <class Event>
    static constexpr Kind Of() {
        return {
            .read =
                [](std::shared_ptr<const Content>& content, ReadCursor bytes, int version) {
                    // Filled while it can still be changed, then published as const. If Read
                    // throws, the event's content stays empty.
                    auto frozen = std::make_shared<Frozen<Event>>();
                    const std::uint8_t* next = FieldReader::Read(frozen->event, bytes, version);
                    content = std::move(frozen);
                    return next;
                },
            .write =
                [](const Content& content, WriteCursor room, int version) {
                    // The cast is unchecked. It holds because the row is found by the same type
                    // that the content was made for.
                    return FieldWriter::Write(static_cast<const Frozen<Event>&>(content).event, room, version);
                },
            .measure =
                [](const Content& content, int version) {
                    return FieldMeasurer::Measure(static_cast<const Frozen<Event>&>(content).event, version);
                },
            .print =
                [](const Content& content, FieldPrinter& fields) {
                    const Event& event = static_cast<const Frozen<Event>&>(content).event;
                    Event::Describe(fields, event);
                },
        };
    }

    const std::uint8_t* (*read)(std::shared_ptr<const Content>&, ReadCursor, int version) = nullptr;
    std::uint8_t* (*write)(const Content&, WriteCursor, int version) = nullptr;
    int (*measure)(const Content&, int version) = nullptr;
    void (*print)(const Content&, FieldPrinter&) = nullptr;

    /// None for a type without content.
    static const Kind* Find(UpdateEventType type);
};

const UpdateEvent::Kind* UpdateEvent::Kind::Find(UpdateEventType type) {
    static constexpr KindRow<UpdateEventType, Kind> ROWS[] = {
#define EVENT_KIND(number, name) {UpdateEventType::name, Of<name>()},
#include "protocol/EventKinds.inc"
#undef EVENT_KIND
    };
    // Built at compile time, so a lookup needs no setup at run time.
    static constexpr KindTable<ROWS> KINDS;
    return KINDS.Find(type);
}

template <EventContent Event>
UpdateEvent::UpdateEvent(Event event, std::uint32_t number)
    : eventID(number), type(EVENT_TYPE<Event>), content(std::make_shared<Frozen<Event>>(std::move(event))) {}

// The header only declares the constructor, so it is instantiated here for each listed event.
#define EVENT_KIND(number, name) template UpdateEvent::UpdateEvent(name, std::uint32_t);
#include "protocol/EventKinds.inc"
#undef EVENT_KIND

UpdateEvent UpdateEvent::ReadFrom(ByteBuffer& buffer, int version) {
    UpdateEvent event;
    buffer.rpos.next = event.ReadFrom(buffer.rpos, version);
    return event;
}

// The cursor is a copy: the caller's place moves only when it takes the returned pointer, not when
// this throws.
const std::uint8_t* UpdateEvent::ReadFrom(ReadCursor bytes, int version) {
    type = static_cast<UpdateEventType>(bytes.ReadVarint("type"));
    eventID = bytes.ReadVarint("eventID");
    // Drops content of an earlier type, which would otherwise remain beside the new number if no
    // row is found.
    content.reset();
    const Kind* kind = Kind::Find(type);
    // Without a row only the type and the number are consumed, and the event has no content.
    if (!kind) return bytes.next;
    try {
        return kind->read(content, bytes, version);
    } catch (const ProtocolError& error) {
        throw ProtocolError(Format("{0}: {1}", NameOf(type), error.what()));
    }
}

int UpdateEvent::WriteTo(ByteBuffer& buffer, int version) const {
    const std::size_t start = buffer.Written().size();
    buffer.wpos.next = WriteTo(buffer.wpos, version);
    return static_cast<int>(buffer.Written().size() - start);
}

std::uint8_t* UpdateEvent::WriteTo(WriteCursor room, int version) const {
    room.WriteVarint(static_cast<std::uint32_t>(type));
    room.WriteVarint(eventID);
    // Find needs no null check, as content exists only for a type that has a row.
    return content ? Kind::Find(type)->write(*content, room, version) : room.next;
}

int UpdateEvent::CalculateSize(int version) const {
    // Computed on each call because every copy has its own number. Type 5 with eventID 300 takes 1
    // + 2 bytes: 300 has 9 bits, and (9 + 6) / 7 is 2.
    const int frame =
        ByteBuffer::CalculateVarintSize(static_cast<std::uint32_t>(type)) + ByteBuffer::CalculateVarintSize(eventID);
    if (!content) return frame;
    // The size is kept in the shared content, so copies for receivers of one version measure it
    // once. A different version measures again and replaces it; the initial -1 forces the first
    // measurement.
    if (content->version != version) {
        content->size = Kind::Find(type)->measure(*content, version);
        content->version = version;
    }
    return frame + content->size;
}

std::string UpdateEvent::ToString() const {
    std::string text(NameOf(type));
    FieldPrinter fields(text);
    fields("eventID", eventID);
    if (content) Kind::Find(type)->print(*content, fields);
    return text;
}

}  // namespace zandrel
