/*
 * Runs the shared login proof against a generated Python backend.
 */
#include "EachService.h"

TEST(PythonLoginContractTest, ManagesAccountsAndSessionsSecurely)
{
    proveLoginContract(BackendFramework::python);
}
