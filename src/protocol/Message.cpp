/*
 * Gives each message its binary reading, writing, measuring, resetting and printing, all by
 * passing a field visitor over the one Describe of the derived struct. ReadFrom and WriteTo start
 * at the buffer's cursors and then move them.
 */
#include "protocol/Message.h"

#include "core/Format.h"
#include "core/Names.h"
#include "protocol/CastleTemplate.h"
#include "protocol/ClientUpdate.h"
#include "protocol/PlayerProperties.h"
#include "protocol/ProtocolError.h"
#include "protocol/RoomProperties.h"
#include "protocol/ServerUpdate.h"
#include "protocol/codec/FieldMeasurer.h"
#include "protocol/codec/FieldPrinter.h"
#include "protocol/codec/FieldReader.h"
#include "protocol/codec/FieldResetter.h"
#include "protocol/codec/FieldWriter.h"

namespace zandrel {

template <class Self>
Self Message<Self>::ReadFrom(ByteBuffer& buffer, int version) {
    Self message;
    try {
        // The assignment is skipped when Read throws, and the handler then only adds the message's
        // name.
        buffer.rpos.next = FieldReader::Read(message, buffer.rpos, version);
    } catch (const ProtocolError& error) {
        throw ProtocolError(Format("{0}: {1}", CLASS_NAME<Self>, error.what()));
    }
    return message;
}

template <class Self>
int Message<Self>::WriteTo(ByteBuffer& buffer, int version) const {
    // The size is the growth of the written part: 10 bytes before and 24 after return 14.
    const std::size_t start = buffer.Written().size();
    buffer.wpos.next = FieldWriter::Write(static_cast<const Self&>(*this), buffer.wpos, version);
    return static_cast<int>(buffer.Written().size() - start);
}

template <class Self>
int Message<Self>::CalculateSize(int version) const {
    return FieldMeasurer::Measure(static_cast<const Self&>(*this), version);
}

template <class Self>
void Message<Self>::Reset() {
    // Even this visitor needs a version member, because ServerUpdate::Describe asks for it.
    FieldResetter fields;
    Self::Describe(fields, static_cast<Self&>(*this));
}

template <class Self>
std::string Message<Self>::ToString() const {
    std::string text;
    FieldPrinter::Print(static_cast<const Self&>(*this), text);
    return text;
}

// A new message type needs a row here, since the bodies above are visible only in this file.
template struct Message<ServerUpdate>;
template struct Message<ClientUpdate>;
template struct Message<CastleTemplate>;
template struct Message<PlayerProperties>;
template struct Message<RoomProperties>;

}  // namespace zandrel
