/*
 * Runs SelectionCheck against a simulated editor instead of a real program. The check gets a
 * function that takes arrow keys, extends the selection by them and returns what the program would
 * report, or nothing. The keys move the caret but not the anchor, so a check undoes its changes by
 * bringing the caret back. The three checks in a round share one editor, so each must restore it
 * for the next.
 */
#include "platform/linux/SelectionCheck.h"
#include "support/Await.h"

#include <gtest/gtest.h>
#include <xkbcommon/xkbcommon-keysyms.h>

using namespace Qt::StringLiterals;

namespace {
struct Editor
{
    QString text = u"one\ntwo"_s;
    qsizetype anchor = 0;
    qsizetype caret = 0;

    QString selected() const { return text.mid(std::min(anchor, caret), std::abs(caret - anchor)); }

    /// Most programs report a selection only if it's new and not empty. KDE's editor reports each that isn't empty.
    Task<std::optional<QString>> step(QList<xcb_keysym_t> directions, bool isKdeEditor = false)
    {
        const QString before = selected();
        bool hasMoved = false;
        for (const xcb_keysym_t direction : directions) {
            const qsizetype from = caret;
            caret = std::clamp<qsizetype>(caret + (direction == XKB_KEY_Left ? -1 : 1), 0, text.size());
            hasMoved = hasMoved || caret != from;
        }
        // Left and Right from 0 to 3 end at "one" again. The selection isn't new, so most programs
        // report nothing, but the caret has moved, so KDE's editor reports "one".
        const bool isNew = isKdeEditor ? hasMoved : selected() != before;
        co_return selected().isEmpty() || !isNew ? std::nullopt : std::optional(selected());
    }

    /// A search field reports a selection after each key, and not only when Shift is released.
    Task<std::optional<QString>> stepInSearchField(QList<xcb_keysym_t> directions)
    {
        std::optional<QString> reported;
        for (const xcb_keysym_t direction : directions) {
            // Each key is a step of its own, and an empty selection doesn't erase an earlier
            // report. With anchor and caret at 5, Left reports "t" and Right reports nothing, so
            // the result is "t" although nothing is selected any more.
            if (const std::optional<QString> selected = co_await step({direction}))
                reported = selected;
        }
        co_return reported;
    }
};
} // namespace

TEST(SelectionCheckTest, ChecksTheSelectionWithoutChangingIt)
{
    const std::pair<qsizetype, qsizetype> selections[] = {{0, 3}, {3, 0}, {4, 7}, {7, 4}, {0, 4},
                                                          {7, 0}, {5, 5}, {0, 0}, {7, 7}};
    for (const auto& [anchor, caret] : selections) {
        SCOPED_TRACE(testing::Message() << anchor << " to " << caret);
        Editor editor{.anchor = anchor, .caret = caret};
        SelectionCheck check([&](QList<xcb_keysym_t> directions, const QString&) { return editor.step(directions); });
        const QString selected = editor.selected();
        const bool isSelected = !selected.isEmpty();
        EXPECT_EQ(await(check.isAnythingSelected()), isSelected);
        EXPECT_EQ(editor.selected(), selected);
        const QString copied = isSelected ? selected : u"one\n"_s; // the caret's line
        EXPECT_EQ(await(check.isStillSelected(copied)), isSelected);
        EXPECT_EQ(editor.caret, caret);

        SelectionCheck inKdeEditor([&](QList<xcb_keysym_t> directions, const QString&) {
            Task<std::optional<QString>> step = editor.step(directions, true);
            // A letter typed now would replace a selection. The start is exempt because Left can't
            // move the caret there, so a following Right selects "o".
            EXPECT_TRUE(isSelected || caret == 0 || editor.selected().isEmpty()) << "the user may be typing";
            return step;
        });
        SelectionCheck inSearchField(
            [&](QList<xcb_keysym_t> directions, const QString&) { return editor.stepInSearchField(directions); });
        for (SelectionCheck* const kdeCheck : {&inKdeEditor, &inSearchField}) {
            EXPECT_EQ(await(kdeCheck->isAnythingSelectedInKdeEditor()), isSelected);
            EXPECT_EQ(editor.selected(), selected);
            EXPECT_EQ(editor.caret, caret);
        }
    }
}
