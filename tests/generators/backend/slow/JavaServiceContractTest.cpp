/*
 * Runs the shared service contract against Java with SQLite, MySQL and MongoDB.
 */
#include "EachService.h"

TEST(JavaServiceContractTest, HandlesRequestsAndStoresRecords)
{
    proveServiceContract(BackendFramework::java, {DatabaseType::sqlite, DatabaseType::mysql, DatabaseType::mongodb});
}
