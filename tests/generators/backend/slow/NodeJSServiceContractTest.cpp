/*
 * Runs the shared service proof against a generated Node.js backend.
 */
#include "EachService.h"

TEST(NodeJSServiceContractTest, HandlesRequestsAndStoresRecords)
{
    proveServiceContract(BackendFramework::nodeJS);
}
