#pragma once

#include <string>

#include "schema/Types.h"

namespace zandrel {

/// Where the downloadable pictures of an item lie.
namespace MetaIDAddress {

std::string GetIcon(MetaID id);
std::string GetThumbnail(MetaID id);
/// What flies from a reward to its counter.
std::string GetDoober(MetaID id);
/// In a bundle of the shop.
std::string GetBundleIcon(MetaID id);

}  // namespace MetaIDAddress

}  // namespace zandrel
