#include "EachService.h"

TEST(JavaServiceContractTest, AnswersEveryRequestAndRemembers)
{
    proveServiceContract(BackendFramework::java, {DatabaseType::sqlite, DatabaseType::mysql, DatabaseType::mongodb});
}
