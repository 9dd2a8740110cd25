#pragma once

#include "engine/scene/SceneObject.h"

namespace zandrel {

// The pages of the settings. Each fills `page`.

void BuildHelpPage(SceneObject& page);
void BuildControlsPage(SceneObject& page);
void BuildAudioPage(SceneObject& page);
void BuildAccountPage(SceneObject& page);
void BuildLanguagePage(SceneObject& page);

}  // namespace zandrel
