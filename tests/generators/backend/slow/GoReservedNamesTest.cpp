/*
 * Runs the shared check of reserved names against Go with the default databases.
 */
#include "EachService.h"

TEST(GoReservedNamesTest, AcceptsReservedWordsAsNames)
{
    proveReservedNames(BackendFramework::go);
}
