#pragma once

#include <SDL.h>
#include <gtest/gtest.h>

namespace zandrel {

/// Base of tests that draw off screen.
struct OffScreenTest : testing::Test {
    /// Keeps the graphics driver loaded until the end, so that what it keeps for itself is not taken for a leak of
    /// ours.
    static void SetUpTestSuite() {
        SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
        SDL_InitSubSystem(SDL_INIT_VIDEO);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
        SDL_GL_LoadLibrary(nullptr);
    }
};

}  // namespace zandrel
