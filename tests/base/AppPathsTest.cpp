/*
 * Checks that asking for the data folder leaves it writable, but closed to group and others even
 * after its permissions were loosened.
 */
#include "base/AppPaths.h"

#include <gtest/gtest.h>
#include <QDir>

using namespace Qt::StringLiterals;

TEST(AppPathsTest, MakesTheDataFolderPrivate)
{
    const QString folder = QDir::homePath() + u"/.local/share/Quorin"_s;
    // In Qt's flags, 0x0070 is the group and 0x0007 everyone else.
    const auto others = QFile::Permissions(0x0077);
    EXPECT_EQ(AppPaths::supportDirectory(), folder);
    EXPECT_FALSE(QFile::permissions(folder) & others);

    QFile::setPermissions(folder, QFile::permissions(folder) | others);
    AppPaths::supportDirectory();
    EXPECT_TRUE(QFileInfo(folder).isWritable());
    EXPECT_FALSE(QFile::permissions(folder) & others);
}
