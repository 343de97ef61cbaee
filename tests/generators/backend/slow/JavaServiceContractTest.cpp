#include "EachService.h"

TEST(JavaServiceContractTest, HandlesRequestsAndKeepsRecords)
{
    proveServiceContract(BackendFramework::java, {DatabaseType::sqlite, DatabaseType::mysql, DatabaseType::mongodb});
}
