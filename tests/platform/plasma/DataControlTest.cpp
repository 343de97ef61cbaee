/*
 * Changes the clipboard and the primary selection through Qt and checks what DataControl reports
 * and reads. The test is one long sequence: the counters, the shared DataControl and both
 * selections carry over from step to step, so the steps can't be reordered freely. Changes arrive
 * asynchronously, so the steps wait for a signal count or an expected text before they check the
 * rest.
 */
#include "platform/linux/wayland/DataControl.h"
#include "base/Files.h"
#include "support/Await.h"
#include "support/Fingers.h"
#include "support/SessionBus.h"

#include <gtest/gtest.h>
#include <QClipboard>
#include <QGuiApplication>
#include <QMimeData>
#include <QPlainTextEdit>
#include <QStandardPaths>

using namespace Qt::StringLiterals;

namespace {
// Counts how often its data is requested, so that the test notices a read that nobody asked for.
// The counter is the caller's and has to outlive this object, which belongs to the clipboard after
// setMimeData().
class SelectedText : public QMimeData
{
public:
    explicit SelectedText(int& reads, const QString& label) : m_reads(reads)
    {
        setText(u"word"_s);
        setData(label, "1");
    }

private:
    QVariant retrieveData(const QString& format, QMetaType type) const override
    {
        ++m_reads;
        return QMimeData::retrieveData(format, type);
    }

    int& m_reads;
};
} // namespace

// Uses KWin itself.
TEST(DataControlTest, ReadsSelectionsOnlyWhenNeeded)
{
    const SessionBus session;
    Fingers fingers; // on the X server that KWin's desktop is shown on
    QPlainTextEdit letter;
    letter.show();
    ASSERT_TRUE(waitUntil([&] { return letter.isActiveWindow(); }));
    fingers.tap("a"); // only a program that's being used may select something
    ASSERT_TRUE(waitUntil([&] { return !letter.toPlainText().isEmpty(); }));
    QClipboard& clipboard = *QGuiApplication::clipboard();
    clipboard.setText(u"before"_s);

    int selections = 0;
    int copies = 0;
    DataControl& control = DataControl::shared();
    QObject::connect(&control, &DataControl::selected, [&] { ++selections; });
    QObject::connect(&control, &DataControl::copied, [&] { ++copies; });
    const auto read = [&](const char* selection) {
        const auto formats = await(control.read(
            selection, [](const QStringList& offered) { return offered.filter(u"text/plain;charset=utf-8"_s); }));
        // A format that wasn't offered gives an empty value, but a failed read gives "no answer".
        // So the wait for an empty PRIMARY below can't end because of a failure.
        return formats ? formats->value(u"text/plain;charset=utf-8"_s) : "no answer";
    };
    ASSERT_TRUE(waitUntil([&] { return read("CLIPBOARD") == "before"; }));
    EXPECT_EQ(copies, 0) << "this text was copied before the start";

    int reads = 0;
    clipboard.setMimeData(new SelectedText(reads, u"text/html"_s), QClipboard::Selection);
    reads = 0; // Qt has just read it itself
    // Waiting for the signal first makes the next 300 ms cover whatever a new selection sets off.
    ASSERT_TRUE(waitUntil([&] { return selections == 1; }));
    EXPECT_TRUE(staysSo([&] { return reads == 0; }, 300ms));
    EXPECT_EQ(read("PRIMARY"), "word");
    EXPECT_EQ(read("CLIPBOARD"), "before");

    // Plasma's clipboard manager offers the last copy like this if nothing is selected anymore.
    clipboard.setMimeData(new SelectedText(reads, u"application/x-kde-onlyReplaceEmpty"_s), QClipboard::Selection);
    EXPECT_TRUE(waitUntil([&] { return read("PRIMARY").isEmpty(); }));
    EXPECT_EQ(selections, 1);

    // This is more than the 65,536 bytes that a Linux pipe holds by default, so it can't be handed
    // over in one go.
    clipboard.setText(QString(100'000, u'x'));
    ASSERT_TRUE(waitUntil([&] { return copies == 1; }));
    EXPECT_EQ(read("CLIPBOARD").size(), 100'000);

    // With an option, it selects everything that's copied.
    const QString options = QStandardPaths::writableLocation(QStandardPaths::GenericConfigLocation);
    // The same DataControl has to follow the rewritten file. An empty file stands for the default,
    // which is off.
    for (const bool isClipboardSynced : {true, false}) {
        writeFile(options + u"/klipperrc"_s, isClipboardSynced ? "[General]\nSyncClipboards=true\n" : "");
        selections = 0;
        clipboard.setMimeData(new SelectedText(reads, u"text/html"_s), QClipboard::Selection);
        ASSERT_TRUE(waitUntil([&] { return selections == 1; }));
        // GTK programs would deselect the text if a copy by Quorin were selected instead.
        EXPECT_EQ(control.besideSelection(Pasteboard::ofText(u"new"_s)).contains(u"application/x-kde-syncselection"_s),
                  isClipboardSynced);

        selections = 0;
        clipboard.setText(u"copied"_s);
        clipboard.setText(u"copied"_s, QClipboard::Selection);
        EXPECT_TRUE(waitUntil([&] { return read("CLIPBOARD") == "copied"; }));
        EXPECT_EQ(read("PRIMARY"), isClipboardSynced ? "" : "copied");
        // If synced, the selection that repeats the copy doesn't count, so this is 0. Otherwise
        // it's 1.
        EXPECT_EQ(selections, !isClipboardSynced);
    }
}
