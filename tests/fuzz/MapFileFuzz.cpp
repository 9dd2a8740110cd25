/*
 * Builds a fuzz program that reads and rewrites CastleTemplate messages.
 */
#include "MessageTarget.h"
#include "protocol/CastleTemplate.h"

FUZZ_MESSAGE(CastleTemplate)
