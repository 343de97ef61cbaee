/*
 * Runs the shared service proof against a generated Python backend.
 */
#include "EachService.h"

TEST(PythonServiceContractTest, HandlesRequestsAndStoresRecords)
{
    proveServiceContract(BackendFramework::python);
}
