/*
 * Pastes into a view that holds a draft, first from a clipboard without data, then from one with
 * text.
 */
#include "ui/controls/PasteableTextView.h"

#include <gtest/gtest.h>
#include <QClipboard>
#include <QGuiApplication>
#include <QMimeData>

using namespace Qt::StringLiterals;

TEST(PasteableTextViewTest, IgnoresAnEmptyClipboard)
{
    PasteableTextView view;
    view.setPlainText(u"draft"_s);
    QGuiApplication::clipboard()->setMimeData(new QMimeData);
    view.paste();
    EXPECT_EQ(view.toPlainText(), u"draft"_s);

    // The cursor is still at the start after setPlainText, so the text lands before the draft.
    QGuiApplication::clipboard()->setText(u"my "_s);
    view.paste();
    EXPECT_EQ(view.toPlainText(), u"my draft"_s);
}
