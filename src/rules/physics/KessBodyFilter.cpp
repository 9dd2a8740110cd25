#include "rules/physics/KessBodyFilter.h"

#include "rules/physics/KessBody.h"

namespace zandrel {

KessBodyFilter KessBodyFilter::FilterAll() {
    KessBodyFilter filter;
    filter.test = [](const void*, const KessBody&) { return false; };
    return filter;
}

}  // namespace zandrel
