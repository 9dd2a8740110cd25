/*
 * Lets FUZZ_MESSAGE make the fuzz target for the ClientUpdate message.
 */
#include "MessageTarget.h"
#include "protocol/ClientUpdate.h"

FUZZ_MESSAGE(ClientUpdate)
