/*
 * Runs the shared service contract against Go with the default databases.
 */
#include "EachService.h"

TEST(GoServiceContractTest, HandlesRequestsAndStoresRecords)
{
    proveServiceContract(BackendFramework::go);
}
