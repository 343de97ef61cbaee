/*
 * Checks that filePriority ranks the paths of a project in the listed order, from the database
 * schema to the frontend.
 */
#include "generators/FilePriority.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(FilePriorityTest, DependenciesComeFirst)
{
    const QStringList order =
        u"db/schema.sql package.json .gitignore src/db/database.js src/models/index.js src/models/A.js "
        u"src/routes/index.js src/routes/a.js src/server.js src/config/a.js src/middleware/a.js "
        u"src/services/a.js src/views/A.vue src/components/A.tsx frontend/package.json"_s.split(u' ');
    // Comparing neighbors is enough, as their order carries over to all pairs. Equal priorities
    // fail too.
    for (qsizetype i = 1; i < order.size(); ++i)
        EXPECT_LT(filePriority(order[i - 1]), filePriority(order[i])) << order[i].toStdString();
}
