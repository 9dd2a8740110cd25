#pragma once

#include <cstddef>
#include <vector>

#include "core/Signal.h"
#include "engine/animation/Course.h"
#include "engine/draw/Drawable.h"
#include "engine/draw/Sprite.h"

namespace zandrel {

/// From where to where a number is drawn at random; one number means always that.
struct Span {
    constexpr Span(float always) : from(always), to(always) {}
    constexpr Span(float lowest, float highest) : from(lowest), to(highest) {}

    float from;
    float to;
};

/// Many small pictures that come out of a shape, live for a while and go. Everything in the first part may be changed
/// at any time, and holds for those that come from then on.
class Particles final : public Drawable {
public:
    enum class Shape { POINT, BOX, CIRCLE };

    SpritePtr sprite;
    Color color = WHITE;
    Span size = 0.25F;     // in world units
    Span lifetime = 1;     // in seconds
    Span speed = 1;        // in world units a second
    Span rotation = 0;     // in degrees, at birth
    Span spin = 0;         // in degrees a second
    Vector2 acceleration;  // in world units a second, each second

    /// Where they come from. Out of a circle they fly away from its middle, otherwise in the `direction`.
    Shape shape = Shape::POINT;
    Vector2 shapeSize{1, 1};
    Span direction{0, 360};  // in degrees, anticlockwise from the right

    /// While it is switched off, no new ones come, though it goes on playing.
    bool isOpen = true;
    /// New ones a second, as long as it emits.
    float rate = 10;
    /// At once when it begins to play.
    int burst = 0;
    /// How long it emits; one that loops then begins again.
    float duration = 1;
    bool loops = true;
    /// More than so many never live at once.
    std::size_t most = 200;
    /// They stay in the world where they are while the object moves; otherwise they move with it.
    bool staysInWorld = true;
    bool glows = false;

    // These two hold for all that live, too: over a life, from 0 to 1.
    Curve sizeOverLife = 1;
    Gradient colorOverLife = WHITE;

    /// 0 holds everything still.
    float playbackSpeed = 1;

    /// Begins to play whenever its object becomes active.
    bool playsByItself = true;
    /// Begins anew; those that live stay.
    void Play();
    /// No new ones come; those that live go on.
    void Stop() { emits = false; }
    void Clear() { living.clear(); }
    void Emit(int number);

    bool Emits() const { return emits; }
    /// The last one is gone and no more will come.
    Signal<> Ended;
    /// Its object goes with the last one.
    bool endsObject = false;

    /// Something can still be seen or will come.
    bool IsAlive() const { return emits || !living.empty(); }
    std::size_t NumLiving() const { return living.size(); }

    void OnEnabled() override {
        if (playsByItself) Play();
    }
    void OnDisabled() override { Clear(); }
    void OnAnimate() override;
    Rectangle Bounds() const override;
    void Draw(QuadList& quads) const override;

private:
    struct Particle {
        Vector2 position;
        Vector2 velocity;
        float rotation;
        float spin;
        float size;
        float age;
        float lifetime;
        Color color;
    };

    float Choose(const Span& span) const;
    void EmitOverTime(float seconds);
    void MakeOne();

    std::vector<Particle> living;
    bool hasBegun = false;  // and its end was not told yet
    bool emits = false;
    bool begun = false;
    float playedFor = 0;
    float owed = 0;  // a share of the next particle
};

}  // namespace zandrel
