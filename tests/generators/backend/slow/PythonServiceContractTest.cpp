#include "EachService.h"

TEST(PythonServiceContractTest, AnswersEveryRequestAndRemembers)
{
    proveServiceContract(BackendFramework::python);
}
