#include "EachService.h"

TEST(PythonReservedNamesTest, TakesNamesThatLanguagesAndDatabasesKeepForThemselves)
{
    proveReservedNames(BackendFramework::python);
}
