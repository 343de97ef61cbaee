#include "platform/Pasteboard.h"
#include "platform/Workspace.h"
#include "support/Await.h"

#include <gtest/gtest.h>
#include <QClipboard>
#include <QGuiApplication>
#include <QProcess>
#include <QWidget>

using namespace Qt::StringLiterals;

// In a process of its own, because it's about programs that have never reported a selection.
TEST(HiddenSelectionTest, NoticesThatSomethingMayBeSelected)
{
    Pasteboard& pasteboard = Pasteboard::shared();
    QWidget page;
    page.setGeometry(100, 100, 300, 300);
    page.show();
    ASSERT_TRUE(waitUntil([&] { return page.isActiveWindow() && Workspace::shared().frontmostApplication(); }));
    const Application target = Workspace::shared().frontmostApplication().value();
    const auto expect = [&](const QStringList& input, bool maySelect) {
        QProcess::execute(u"xdotool"_s, input);
        EXPECT_EQ(pasteboard.mayHaveUncopiedSelection(target), maySelect) << qPrintable(input.join(u' '));
    };
    expect({u"mousemove"_s, u"200"_s, u"200"_s, u"click"_s, u"1"_s}, false);
    expect({u"mousedown"_s, u"1"_s}, false);
    expect({u"mousemove"_s, u"250"_s, u"200"_s, u"mouseup"_s, u"1"_s}, true);
    expect({u"key"_s, u"x"_s}, false); // replaces what was selected
    expect({u"click"_s, u"--repeat"_s, u"2"_s, u"--delay"_s, u"50"_s, u"1"_s}, true);
    expect({u"sleep"_s, u"0.7"_s, u"click"_s, u"1"_s}, false);
    expect({u"key"_s, u"ctrl+z"_s}, false); // rarely selects anything
    expect({u"key"_s, u"ctrl+a"_s}, true);

    // From now on, the program reports what's selected. Some browsers also report a password, and none copies it.
    QGuiApplication::clipboard()->setText(u"word"_s, QClipboard::Selection);
    turnEventLoop();
    EXPECT_TRUE(pasteboard.mayHaveUncopiedSelection(target));
    expect({u"key"_s, u"Right"_s}, false);
    expect({u"key"_s, u"ctrl+a"_s}, true);
    expect({u"sleep"_s, u"0.7"_s, u"click"_s, u"1"_s}, false);
    expect({u"click"_s, u"3"_s, u"sleep"_s, u"0.7"_s, u"click"_s, u"1"_s}, false); // something in a menu
}
