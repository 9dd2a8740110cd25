#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "client/connection/GameTransport.h"
#include "core/Signal.h"

namespace zandrel {

struct ServiceAddresses;

/// The line to a game server. All its news come inside `Poll`; a listener may connect anew.
class IConnection {
public:
    /// A WebSocket is encrypted where the road to the backend is.
    static std::unique_ptr<IConnection> Make(GameTransport transport, const ServiceAddresses& backend);
    virtual ~IConnection() = default;

    Signal<> Connected;
    /// With the reason that `Disconnect` was given, or else the network's own.
    Signal<const std::string&> Disconnected;
    Signal<const std::string&> Errored;
    Signal<std::span<const std::uint8_t>> MessageReceived;

    /// To a host, which may name its port behind a colon. Ends an earlier line, of which `Disconnected` does not tell.
    void Connect(const std::string& address);
    void Disconnect(const std::string& reason = "");
    virtual void Poll() = 0;
    virtual bool IsConnected() const = 0;

    /// One message, which may be lost. What is sent before there is a line goes out first on the next one.
    void Send(std::span<const std::uint8_t> message);
    void SendReliably(const std::string& message);

    /// The most bytes of a message that may be lost.
    virtual int MaxPacketSize() const = 0;
    /// Its name in reports, such as "udp".
    virtual const char* Protocol() const = 0;

protected:
    enum class Delivery { ONCE, UNTIL_ARRIVED };

    virtual void Open(const std::string& address) = 0;
    virtual void Close() = 0;
    virtual void Deliver(std::span<const std::uint8_t> message, Delivery delivery) = 0;

    // What a transport tells of itself.
    void OnOpened();
    void OnClosed(const std::string& ownReason);

private:
    struct Message {
        std::vector<std::uint8_t> bytes;
        Delivery delivery;
    };
    void SendOrKeep(std::span<const std::uint8_t> message, Delivery delivery);

    std::vector<Message> queuedMessages;
    std::string disconnectReason;
};

}  // namespace zandrel
