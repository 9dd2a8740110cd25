#pragma once

#include <cstdint>

namespace zandrel {

struct CreateObjectEvent;

/// Creates the objects that the code shared by client and server asks for.
class IPlatformObjectManager {
public:
    virtual ~IPlatformObjectManager() = default;
    /// The id of the new object. Throws when it could not be created.
    virtual std::uint16_t CreateServerBuildableObject(CreateObjectEvent& event) = 0;
};

}  // namespace zandrel
