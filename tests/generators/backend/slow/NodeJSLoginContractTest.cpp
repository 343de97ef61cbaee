/*
 * Runs the shared login proof against a generated Node.js backend.
 */
#include "EachService.h"

TEST(NodeJSLoginContractTest, ManagesAccountsAndSessionsSecurely)
{
    proveLoginContract(BackendFramework::nodeJS);
}
