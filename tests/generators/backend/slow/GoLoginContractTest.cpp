#include "EachService.h"

TEST(GoLoginContractTest, KeepsTheContract)
{
    proveLoginContract(BackendFramework::go);
}
