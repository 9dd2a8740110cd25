#pragma once

#include <gtest/gtest.h>
#include <string_view>

#include "client/objects/Stage.h"
#include "client/ui/UIManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"

namespace zandrel {

/// What lies over a match, while a test tells of it what a server would.
struct HudTest : Stage, testing::Test {
    using Stage::Run;

    HudTest() { hub->uiManager->ChangeUIState(UIState::PLAYING); }

    /// Whether these very words can be read somewhere.
    bool Sees(std::string_view words) const { return Count(words) > 0; }
    int Count(std::string_view words) const {
        return Count([words](const std::string& text) { return text == words; });
    }
    /// Whether they are a part of what can be read somewhere.
    bool SeesPart(std::string_view words) const {
        return Count([words](const std::string& text) { return text.find(words) != std::string::npos; }) > 0;
    }
    /// Each button that says so.
    void PressButton(std::string_view words) {
        for (const Text* text : hub->uiManager->object.FindAllBelow<Text>(SceneObject::Finding::ACTIVE)) {
            if (text->GetText() == words) text->object.FindInParents<Button>()->Click();
        }
    }

private:
    template <class Condition>
    int Count(Condition isMeant) const {
        int count = 0;
        for (const auto& root : scene.Roots()) {
            root->ForEachBelow<Text>(SceneObject::Finding::ACTIVE,
                                     [&](const Text& text) { count += isMeant(text.GetText()) ? 1 : 0; });
        }
        return count;
    }
};

}  // namespace zandrel
