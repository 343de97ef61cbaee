/*
 * Runs the shared proof of reserved names against Python backends.
 */
#include "EachService.h"

TEST(PythonReservedNamesTest, AcceptsReservedWordsAsNames)
{
    proveReservedNames(BackendFramework::python);
}
