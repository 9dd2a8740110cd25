/*
 * Builds each address from the item's program name and a fixed ending, so renaming an id also
 * changes its addresses.
 */
#include "schema/MetaIDAddress.h"

#include "schema/Names.h"

namespace zandrel::MetaIDAddress {

std::string GetIcon(MetaID id) {
    return NameOf(id) + "/Icon";
}
std::string GetThumbnail(MetaID id) {
    return NameOf(id) + "/Thumbnail";
}
std::string GetDoober(MetaID id) {
    return NameOf(id) + "/Doober";
}
std::string GetBundleIcon(MetaID id) {
    return NameOf(id) + "/BundleIcon";
}

}  // namespace zandrel::MetaIDAddress
