#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <unordered_map>
#include <vector>

#include "core/Signal.h"
#include "system/net/FloodFilter.h"
#include "system/net/Reach.h"
#include "system/net/UdpTransport.h"

struct _ENetEvent;
struct _ENetHost;

namespace zandrel {

/// The server's side of `UdpClient`. Everything it has to tell is raised inside `Poll`.
class UdpServer {
public:
    /// Never used twice, so a late answer cannot reach somebody else.
    using ClientId = std::uint32_t;

    /// Port 0 takes any free one. Throws when the port cannot be had.
    UdpServer(std::uint16_t port, std::size_t maxClients, Reach reach = Reach::NETWORK);
    ~UdpServer();
    UdpServer(const UdpServer&) = delete;
    UdpServer& operator=(const UdpServer&) = delete;

    Signal<ClientId> Joined;
    Signal<ClientId, UdpEnd> Left;
    Signal<ClientId, std::span<const std::uint8_t>> Received;

    void Poll();
    /// Puts what was sent since the last poll on its way. Call it at the end of a step.
    void Flush();

    // False when the client is gone.
    bool Send(ClientId client, std::span<const std::uint8_t> message);
    bool SendReliably(ClientId client, std::span<const std::uint8_t> message);
    /// Whether all that was sent reliably before the last `Flush` is there.
    bool HasArrived(ClientId client) const;
    /// After what was sent before; `Left` follows.
    void Disconnect(ClientId client);

    /// In numbers; empty when the client is gone.
    std::string AddressOf(ClientId client) const;

    std::uint16_t Port() const;
    std::size_t NumClients() const { return clients.size(); }

private:
    struct Client {
        _ENetPeer* peer;
        bool sentAway = false;
    };

    void ForgetOldKnocks();
    void Handle(const _ENetEvent& event);
    void Join(_ENetPeer* peer);
    void Leave(const _ENetPeer* peer, UdpEnd end);
    ClientId& IdOf(const _ENetPeer* peer);
    _ENetPeer* Find(ClientId client) const;

    _ENetHost* host;
    std::optional<FloodFilter> filter;
    std::size_t capacity;
    std::unordered_map<ClientId, Client> clients;
    std::vector<ClientId> ids;                // by the library's places; 0 where nobody is
    std::vector<std::uint32_t> pollsKnocked;  // likewise, for as long as somebody owes an answer
    ClientId lastId = 0;
    PeerWatch watch;
};

}  // namespace zandrel
