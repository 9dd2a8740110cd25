#pragma once

#include <filesystem>
#include <vector>

namespace zandrel {

/// A drawing of somebody who moves has a `<g id="…" data-joint="x y">` for each part. It becomes a folder of drawings,
/// one for each part with its joint as the pivot, and one picture of all of them.
///
/// Beside `warrior.svg`, `warrior.ember.skin` holds another colouring of it: a line such as `#1aa0b3 #c2412d` for each
/// colour that changes. It becomes `warrior-ember`. Drawings of things have skins as well.
bool HasJoints(const std::filesystem::path& drawing);

/// Writes the parts below `target`, under the same names as below `folder`, and gives them. Those that are still right
/// are left alone.
std::vector<std::filesystem::path> CutFigure(const std::filesystem::path& folder, const std::filesystem::path& drawing,
                                             const std::filesystem::path& target);

/// The same for a drawing without joints: one copy for each skin.
std::vector<std::filesystem::path> RecolorDrawing(const std::filesystem::path& folder,
                                                  const std::filesystem::path& drawing,
                                                  const std::filesystem::path& target);

}  // namespace zandrel
