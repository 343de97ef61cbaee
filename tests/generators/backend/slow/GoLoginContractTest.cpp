/*
 * Runs the shared login contract against Go with the default databases.
 */
#include "EachService.h"

TEST(GoLoginContractTest, ManagesAccountsAndSessionsSecurely)
{
    proveLoginContract(BackendFramework::go);
}
