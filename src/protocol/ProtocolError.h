#pragma once

#include <stdexcept>

namespace zandrel {

/// What arrived can't be read. The text names the field and what is wrong with it.
class ProtocolError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

}  // namespace zandrel
