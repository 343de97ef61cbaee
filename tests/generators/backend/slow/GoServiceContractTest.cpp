#include "EachService.h"

TEST(GoServiceContractTest, AnswersEveryRequestAndRemembers)
{
    proveServiceContract(BackendFramework::go);
}
