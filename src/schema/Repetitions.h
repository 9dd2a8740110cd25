#pragma once

#include <string>
#include <vector>

#include "schema/Messages.h"

namespace zandrel {

/// What a configuration defines a second time although the game looks it up by its name. Such a configuration cannot
/// be loaded.
struct Repetition {
    std::string path;  // from the root of the configuration: "configDatas[3]/objectData"
    std::string firstPath;
    std::string rule;  // "the object TREE is defined once only"
};

/// All of them; none in a configuration that can be loaded.
std::vector<Repetition> FindRepetitions(const ::Configuration::Configuration& configuration);

}  // namespace zandrel
