/*
 * Runs the shared check of reserved names against Java with SQLite and PostgreSQL.
 */
#include "EachService.h"

TEST(JavaReservedNamesTest, AcceptsReservedWordsAsNames)
{
    proveReservedNames(BackendFramework::java, {DatabaseType::sqlite, DatabaseType::postgres});
}
