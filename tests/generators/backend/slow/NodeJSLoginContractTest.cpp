#include "EachService.h"

TEST(NodeJSLoginContractTest, KeepsTheContract)
{
    proveLoginContract(BackendFramework::nodeJS);
}
