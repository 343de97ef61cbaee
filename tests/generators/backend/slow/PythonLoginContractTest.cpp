#include "EachService.h"

TEST(PythonLoginContractTest, KeepsTheContract)
{
    proveLoginContract(BackendFramework::python);
}
