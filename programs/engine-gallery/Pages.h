#pragma once

#include <vector>

#include "engine/scene/Template.h"

namespace zandrel {

// Each page is a template in a file of its own.
extern const Template SPRITES_PAGE;
extern const Template TILES_PAGE;
extern const Template PARTICLES_PAGE;
extern const Template TEXT_PAGE;
extern const Template CONTROLS_PAGE;
extern const Template TABS_PAGE;
extern const Template DIALOG_PAGE;
extern const Template MOTION_PAGE;
extern const Template FIGURES_PAGE;
extern const Template CAMERAS_PAGE;

/// In the order of the navigation bar, which shows their names.
inline std::vector<const Template*> Pages() {
    return {&SPRITES_PAGE, &TILES_PAGE,  &PARTICLES_PAGE, &TEXT_PAGE,    &CONTROLS_PAGE,
            &TABS_PAGE,    &DIALOG_PAGE, &MOTION_PAGE,    &FIGURES_PAGE, &CAMERAS_PAGE};
}

}  // namespace zandrel
