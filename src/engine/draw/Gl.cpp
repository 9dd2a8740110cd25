/*
 * Looks up each OpenGL function of the list by its full name, such as glClear for Clear, and
 * throws at the first that is missing.
 */
#include "engine/draw/Gl.h"

#include <SDL.h>
#include <stdexcept>

namespace zandrel {

Gl::Gl() {
    const auto find = [](auto& function, const char* name) {
        function = reinterpret_cast<std::remove_reference_t<decltype(function)>>(SDL_GL_GetProcAddress(name));
        if (!function) throw std::runtime_error(std::string("The graphics driver lacks ") + name + " of OpenGL ES 2");
    };
#define ZANDREL_GL_FIND(name) find(name, "gl" #name);
    ZANDREL_GL_FUNCTIONS(ZANDREL_GL_FIND)
#undef ZANDREL_GL_FIND
}

}  // namespace zandrel
