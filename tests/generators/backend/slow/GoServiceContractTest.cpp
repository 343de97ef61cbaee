#include "EachService.h"

TEST(GoServiceContractTest, HandlesRequestsAndKeepsRecords)
{
    proveServiceContract(BackendFramework::go);
}
