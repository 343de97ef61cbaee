/*
 * Runs the shared proof of reserved names against Node.js backends.
 */
#include "EachService.h"

TEST(NodeJSReservedNamesTest, AcceptsReservedWordsAsNames)
{
    proveReservedNames(BackendFramework::nodeJS);
}
