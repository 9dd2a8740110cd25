#pragma once

#include <utility>

#include "core/Signal.h"
#include "engine/draw/Drawable.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

/// Tells when a camera begins to see the picture of its object, and when none does any more.
class ViewWatcher final : public Component {
public:
    /// Whether it is in view from now on.
    Signal<bool> Changed;
    bool IsInView() const { return inView; }

    void OnStarted() override { picture = Ref<Drawable>(object.Find<Drawable>()); }
    void OnLateFrame() override { Tell(picture && picture->IsVisible()); }
    void OnDisabled() override { Tell(false); }

private:
    void Tell(bool isSeen) {
        if (std::exchange(inView, isSeen) != isSeen) Changed.Raise(isSeen);
    }

    Ref<Drawable> picture;
    bool inView = false;
};

}  // namespace zandrel
