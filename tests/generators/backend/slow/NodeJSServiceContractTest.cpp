#include "EachService.h"

TEST(NodeJSServiceContractTest, AnswersEveryRequestAndRemembers)
{
    proveServiceContract(BackendFramework::nodeJS);
}
