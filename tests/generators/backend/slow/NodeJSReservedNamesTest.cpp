#include "EachService.h"

TEST(NodeJSReservedNamesTest, TakesNamesThatLanguagesAndDatabasesKeepForThemselves)
{
    proveReservedNames(BackendFramework::nodeJS);
}
