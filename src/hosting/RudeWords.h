#pragma once

#include <string_view>

#include "core/TextPattern.h"

namespace zandrel {

class ResourceFolder;

/// What nobody should read in this language, given by its name; those of English for a language without a list.
TextPattern ReadRudeWords(const ResourceFolder& resources, std::string_view language);
/// In any language, for what everybody reads.
TextPattern ReadAllRudeWords(const ResourceFolder& resources);

}  // namespace zandrel
