/*
 * Builds a fuzz program that reads and rewrites ServerUpdate messages.
 */
#include "MessageTarget.h"
#include "protocol/ServerUpdate.h"

FUZZ_MESSAGE(ServerUpdate)
