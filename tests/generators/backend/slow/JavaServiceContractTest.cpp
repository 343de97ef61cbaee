#include "EachService.h"

TEST(JavaServiceContractTest, AnswersEveryRequestAndRemembers)
{
    proveServiceContract(BackendFramework::java, {DatabaseType::mysql, DatabaseType::mongodb});
}
