#pragma once

#include <functional>
#include <google/protobuf/message.h>
#include <memory>
#include <string>
#include <string_view>

namespace zandrel {

/// Changes one part of a message in place. The path names it by field names, map keys and list positions with "/"
/// between: gameStateData/isWaitingGame, stats/2, shopItemStates/Sword/purchaseCount. The JSON is that of the part when
/// it is a message, which is then replaced as a whole, and else that of the message around it with the field set.
/// On the way, what is missing is made, and lists grow.
namespace ProtobufReplace {

/// Called with a reason when the first name of a path is no field; further ones are passed over in silence.
using ErrorHandler = std::function<void(const std::string&)>;

/// An empty path changes nothing and gives a new message from the JSON; any other gives none. Throws
/// `std::invalid_argument` for a JSON that does not fit and for a path that leads nowhere; the message is then as
/// before.
std::unique_ptr<google::protobuf::Message> Replace(google::protobuf::Message& destination, std::string_view path,
                                                   std::string_view json, const ErrorHandler& onError = {});

/// Lists do not grow beyond, since positions come from outside.
inline constexpr int LONGEST_LIST = 10000;

}  // namespace ProtobufReplace

}  // namespace zandrel
