/*
 * Selects text in a RequestField by keys and by a double-click, and checks that this doesn't take
 * over the X11 primary selection, so that text selected in another program can still be pasted
 * from there. Each case starts from the same cursor position and compares both the selected text
 * and the ownership of the selection.
 */
#include "ui/controls/RequestField.h"

#include <gtest/gtest.h>
#include <QApplication>
#include <QClipboard>
#include <QMouseEvent>

using namespace Qt::StringLiterals;

TEST(RequestFieldTest, PreservesSelectionsInOtherPrograms)
{
    struct : RequestField
    {
        using RequestField::cursorRect;
    } field;
    field.setText(u"make it shorter"_s);
    field.show();
    const auto press = [&](int key, Qt::KeyboardModifiers modifiers) {
        QKeyEvent event(QEvent::KeyPress, key, modifiers);
        QCoreApplication::sendEvent(&field, &event);
    };
    const auto click = [&](std::initializer_list<QEvent::Type> types) {
        // The click lands at the cursor, which position 5 puts at the start of "it", so a
        // double-click selects that word.
        const QPointF place = field.cursorRect().center();
        for (const QEvent::Type type : types) {
            QMouseEvent event(type, place, field.mapToGlobal(place), Qt::LeftButton, Qt::LeftButton, {});
            QCoreApplication::sendEvent(&field, &event);
        }
    };
    using enum QEvent::Type;
    const struct
    {
        std::function<void()> select;
        QString selected;
    } cases[] = {
        {[&] { press(Qt::Key_A, Qt::ControlModifier); }, u"make it shorter"_s},
        {[&] { press(Qt::Key_End, Qt::ShiftModifier); }, u"it shorter"_s},
        {[&] { press(Qt::Key_Home, Qt::ShiftModifier); }, u"make "_s},
        {[&] { press(Qt::Key_Right, Qt::ShiftModifier); }, u"i"_s},
        {[&] { press(Qt::Key_Left, Qt::ShiftModifier); }, u" "_s},
        {[&] { press(Qt::Key_Right, Qt::ShiftModifier | Qt::ControlModifier); }, u"it "_s},
        {[&] { press(Qt::Key_Left, Qt::ShiftModifier | Qt::ControlModifier); }, u"make "_s},
        {[&] { click({MouseButtonPress, MouseButtonRelease, MouseButtonDblClick, MouseButtonRelease}); }, u"it"_s},
    };
    for (const auto& [select, selected] : cases) {
        // Setting the cursor also drops the previous case's selection. Position 5 lies between
        // "make " and "it shorter".
        field.setCursorPosition(5);
        select();
        EXPECT_EQ(field.selectedText(), selected);
        EXPECT_FALSE(QGuiApplication::clipboard()->ownsSelection()) << selected.toStdString();
    }
}
