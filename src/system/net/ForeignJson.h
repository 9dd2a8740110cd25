#pragma once

#include <nlohmann/json.hpp>
#include <string_view>

namespace zandrel {

/// JSON that somebody else has written; its texts are valid UTF-8. Null for what is none, for what is nested too deeply
/// and for more values than that: reading it takes time and memory that grow with its length alone.
nlohmann::json ReadForeignJson(std::string_view text, int mostValues);
/// With the members in the order of the text. Of two that are called alike the first counts.
nlohmann::ordered_json ReadOrderedForeignJson(std::string_view text, int mostValues);

}  // namespace zandrel
