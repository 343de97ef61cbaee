#include "EachService.h"

TEST(JavaLoginContractTest, KeepsTheContract)
{
    proveLoginContract(BackendFramework::java, {DatabaseType::h2});
}
