#include "EachService.h"

TEST(PythonServiceContractTest, HandlesRequestsAndKeepsRecords)
{
    proveServiceContract(BackendFramework::python);
}
