/*
 * Makes ready filters from lambdas that capture nothing and so become plain function pointers;
 * with no callable to outlive, these filters may be stored.
 */
#include "rules/physics/KessBodyFilter.h"

#include "rules/physics/KessBody.h"

namespace zandrel {

KessBodyFilter KessBodyFilter::FilterAll() {
    KessBodyFilter filter;
    filter.test = [](const void*, const KessBody&) { return false; };
    return filter;
}

KessBodyFilter KessBodyFilter::FilterStatic() {
    KessBodyFilter filter;
    // IsStatic throws for a body that is in no world.
    filter.test = [](const void*, const KessBody& body) { return !body.IsStatic(); };
    return filter;
}

KessBodyFilter KessBodyFilter::FilterDynamic() {
    KessBodyFilter filter;
    filter.test = [](const void*, const KessBody& body) { return body.IsStatic(); };
    return filter;
}

}  // namespace zandrel
