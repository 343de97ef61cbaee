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

    /// Like most programs, it reports a selection only if that's new and not empty.
    Task<std::optional<QString>> step(xcb_keysym_t direction)
    {
        const QString before = selected();
        caret = std::clamp<qsizetype>(caret + (direction == XKB_KEY_Left ? -1 : 1), 0, text.size());
        co_return selected().isEmpty() || selected() == before ? std::nullopt : std::optional(selected());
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
        SelectionCheck check([&](xcb_keysym_t direction, const QString&) { return editor.step(direction); });
        const QString selected = editor.selected();
        const bool isSelected = !selected.isEmpty();
        EXPECT_EQ(await(check.isAnythingSelected()), isSelected);
        EXPECT_EQ(editor.selected(), selected);
        const QString copied = isSelected ? selected : u"one\n"_s; // the caret's line
        EXPECT_EQ(await(check.isStillSelected(copied)), isSelected);
        EXPECT_EQ(editor.caret, caret);
    }
}
