#include "EachService.h"

TEST(NodeJSServiceContractTest, HandlesRequestsAndKeepsRecords)
{
    proveServiceContract(BackendFramework::nodeJS);
}
