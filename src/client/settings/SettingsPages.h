#pragma once

#include "engine/scene/SceneObject.h"

namespace zandrel {

class GameManager;
class TextField;

// The pages of the settings. Each fills `page`.

void BuildHelpPage(SceneObject& page);
void BuildControlsPage(SceneObject& page);
void BuildAudioPage(SceneObject& page);
void BuildAccountPage(SceneObject& page);
void BuildSocialPage(SceneObject& page);
void BuildFeedbackPage(SceneObject& page);
void BuildReportPage(SceneObject& page);

// What they are built from.

/// Then the settings begin with what thumbs need.
bool PlaysByTouch(GameManager& hub);

/// A column as large as the page.
SceneObject& AddPageColumn(SceneObject& page);
/// The same, scrolled where it does not fit.
SceneObject& AddPageList(SceneObject& page);
void AddPageHeading(SceneObject& column, const char* textId);
/// A sentence that explains something.
void AddPageHint(SceneObject& column, const char* textId);
/// For all that is heard.
void AddSoundSwitch(SceneObject& parent);
/// For several lines, where somebody has more to say.
TextField& AddLargeTextField(SceneObject& column, const char* placeholderId);

}  // namespace zandrel
