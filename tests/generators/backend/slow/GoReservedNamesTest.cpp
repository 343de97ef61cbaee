#include "EachService.h"

TEST(GoReservedNamesTest, TakesNamesThatLanguagesAndDatabasesKeepForThemselves)
{
    proveReservedNames(BackendFramework::go);
}
