/*
 * Checks matching of applications against a comma-separated list, by any of their names, ignoring
 * case.
 */
#include "platform/ApplicationList.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(ApplicationListTest, MatchesWholeNamesOnly)
{
    const Application code{u"Visual Studio Code"_s, u"com.microsoft.VSCode"_s, u"Code"_s};
    for (const QString& list : {u"a, COM.MICROSOFT.VSCODE ,b"_s, u"code"_s, u",visual studio code"_s})
        EXPECT_TRUE(ApplicationList::contains(list, code)) << qPrintable(list);
    // Both entries are only parts of names.
    EXPECT_FALSE(ApplicationList::contains(u"com.microsoft,Visual"_s, code));
    // A blank entry must not match an application whose names are empty.
    EXPECT_FALSE(ApplicationList::contains(u"a, ,"_s, Application()));
}
