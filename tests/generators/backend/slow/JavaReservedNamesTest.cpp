#include "EachService.h"

TEST(JavaReservedNamesTest, TakesNamesThatLanguagesAndDatabasesKeepForThemselves)
{
    proveReservedNames(BackendFramework::java, {DatabaseType::sqlite, DatabaseType::postgres});
}
