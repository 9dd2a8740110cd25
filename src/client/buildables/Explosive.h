#pragma once

#include "client/app/ClientManager.h"
#include "schema/Types.h"

namespace zandrel {

class EffectArea;
class GraphicsHandler;
class ZandrelObjectComponent;
enum class SoundType : int;

/// The part of a thing that blows up: shows how far the blast will reach when the thing is built and when it counts
/// down, and the blast itself.
class Explosive final : public ClientManagerBehaviour {
public:
    /// The thing has just come into view. The blast is as wide as that of the given kind.
    void Begin(ObjectType kind);
    /// With each news of the thing.
    void Follow(bool countsDown);
    /// The server has taken the thing away. False when it never counted down, and simply goes; else it goes by itself
    /// in a moment.
    bool Explode(SoundType sound);

    void OnCreated() override;

private:
    Routine ShowArea();
    Routine Leave();
    void CountDown();

    EffectArea* area = nullptr;
    GraphicsHandler* graphicsHandler = nullptr;
    ZandrelObjectComponent* identity = nullptr;
    ObjectType explosionType = ObjectType::UNINITIALIZED;
    float explosionRadius = 0;
    bool wasTriggered = false;
};

}  // namespace zandrel
