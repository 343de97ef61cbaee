/*
 * Opens the preview window for a plan, works its table with key presses and checks which
 * operations come back. showPreview returns a task that finishes once the window is confirmed,
 * closed or replaced, so a test keeps the task, acts on the window and awaits it last.
 */
#include "organizer/preview/DirectoryOrganizerPreviewWindowController.h"
#include "support/Await.h"
#include "support/ShownAlert.h"

#include <QTableView>

using namespace Qt::StringLiterals;

class DirectoryOrganizerPreviewTest : public testing::Test
{
protected:
    static Task<QList<OrganizerOperation>> preview(const QList<OrganizerOperation>& operations)
    {
        return DirectoryOrganizerPreviewWindowController::showPreview(operations, u"/mess"_s, {});
    }
    static QTableView& table() { return *shownAlert()->findChild<QTableView*>(); }
    static void pressInRow(int row, Qt::Key key)
    {
        table().selectRow(row);
        QKeyEvent event(QEvent::KeyPress, key, Qt::NoModifier);
        QApplication::sendEvent(&table(), &event);
    }

    const QList<OrganizerOperation> plan{OrganizerOperation::rename(u"/mess/a"_s, u"x"_s, {}),
                                         OrganizerOperation::move(u"/mess/b"_s, u"/mess/Photos/2024/y"_s, {}),
                                         OrganizerOperation::trash(u"/mess/old/a"_s, u"/mess/a"_s, {}),
                                         OrganizerOperation::rename(u"/mess/d"_s, u"z"_s, {})};
};

TEST_F(DirectoryOrganizerPreviewTest, GroupsChangesAndAppliesSelectedOnes)
{
    auto answer = preview(plan);
    QStringList rows;
    for (int row = 0; row < table().model()->rowCount(); ++row)
        rows << table().model()->index(row, 1).data(Qt::AccessibleTextRole).toString();
    EXPECT_EQ(rows.join(u'|').toStdString(),
              "Trash Duplicates (1)|mess/old/a → Trash|Move Files (1)|b → 2024/y|Rename Files (2)|a → x|d → z");

    // Group headings take up rows 0, 2 and 4, so row 6 is the rename of d, the plan's last
    // operation. Unchecking it leaves the first three, returned in plan order, not table order.
    pressInRow(6, Qt::Key_Space);
    EXPECT_TRUE(shownButton(u"Apply 3 of 4 Changes"_s));
    pressInRow(6, Qt::Key_Return);
    ASSERT_FALSE(shownAlert());
    EXPECT_EQ(await(std::move(answer)), plan.first(3));
}

TEST_F(DirectoryOrganizerPreviewTest, AppliesNothingWithoutConfirmation)
{
    auto replaced = preview(plan);
    // Opening a second preview answers the first with an empty list. While its one change is
    // unchecked, Return must not close the window; checking it again doesn't turn closing into
    // consent.
    auto answer = preview(plan.first(1));
    pressInRow(1, Qt::Key_Space);
    pressInRow(1, Qt::Key_Return);
    ASSERT_TRUE(shownAlert());
    EXPECT_TRUE(shownButton(u"No Changes Selected"_s));
    pressInRow(1, Qt::Key_Space);
    shownAlert()->close();
    EXPECT_TRUE(await(std::move(replaced)).isEmpty());
    EXPECT_TRUE(await(std::move(answer)).isEmpty());
}
