/*
 * Runs the shared login contract against Java, with H2 alone.
 */
#include "EachService.h"

TEST(JavaLoginContractTest, ManagesAccountsAndSessionsSecurely)
{
    proveLoginContract(BackendFramework::java, {DatabaseType::h2});
}
