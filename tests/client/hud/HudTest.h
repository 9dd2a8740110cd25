#pragma once

#include <gtest/gtest.h>
#include <string_view>

#include "client/objects/Stage.h"
#include "client/ui/UIManager.h"
#include "engine/ui/Text.h"

namespace zandrel {

/// What lies over a match, while a test tells of it what a server would.
struct HudTest : Stage, testing::Test {
    using Stage::Run;

    HudTest() { hub->uiManager->ChangeUIState(UIState::PLAYING); }

    /// Whether these very words can be read somewhere.
    bool Sees(std::string_view words) const { return Count(words) > 0; }
    int Count(std::string_view words) const {
        int count = 0;
        for (const auto& root : scene.Roots()) {
            root->ForEachBelow<Text>(SceneObject::Finding::ACTIVE,
                                     [&](const Text& text) { count += text.GetText() == words ? 1 : 0; });
        }
        return count;
    }
};

}  // namespace zandrel
