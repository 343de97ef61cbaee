/*
 * Sends mouse and key events straight to controls and menus, and checks that a double-click acts
 * like a single one unless a button accepts both clicks. The controls are never shown, so each
 * test applies the appearance first and gives them their size itself.
 */
#include "ui/controls/HoverButton.h"
#include "ui/controls/IconButton.h"
#include "ui/controls/Switch.h"

#include <gtest/gtest.h>
#include <QApplication>
#include <QMenu>
#include <QMouseEvent>

using namespace Qt::StringLiterals;

TEST(ButtonTest, EnterAndDoubleClicksTriggerOneClick)
{
    Theme::applyAppearance();
    Button button(u"Approve"_s);
    HoverButton large(u"New Chat"_s);
    IconButton symbol(Symbol::add, u"Add"_s);
    Switch onOrOff;
    QCheckBox box(u"Concise"_s);
    Button next(u"Next"_s);
    // Meant for quick repeated clicks, so both halves of a double-click count.
    next.acceptDoubleClicks();
    for (QAbstractButton* control :
         std::initializer_list<QAbstractButton*>{&button, &large, &symbol, &onOrOff, &box, &next}) {
        control->ensurePolished();
        int clicks = 0;
        QObject::connect(control, &QAbstractButton::clicked, [&clicks] { ++clicks; });
        control->resize(control->sizeHint());
        const QPoint middle = control->rect().center();
        // The order in which Qt delivers a double-click: the second press arrives as a
        // double-click event, which a plain Qt button would take for another press.
        for (const QEvent::Type type : {QEvent::MouseButtonPress, QEvent::MouseButtonRelease,
                                        QEvent::MouseButtonDblClick, QEvent::MouseButtonRelease}) {
            QMouseEvent event(type, middle, control->mapToGlobal(middle), Qt::LeftButton, Qt::LeftButton,
                              Qt::NoModifier);
            QApplication::sendEvent(control, &event);
        }
        EXPECT_EQ(clicks, control == &next ? 2 : 1) << control->metaObject()->className();
        // The others have one click so far, so Enter has to bring them to exactly two.
        if (control == &next || qobject_cast<QCheckBox*>(control))
            continue;
        QKeyEvent enter(QEvent::KeyPress, Qt::Key_Return, Qt::NoModifier);
        QApplication::sendEvent(control, &enter);
        EXPECT_EQ(clicks, 2) << control->metaObject()->className();
    }
}

TEST(ButtonTest, DoubleClicksDoNotCloseMenus)
{
    Theme::applyAppearance();
    QMenu menu;
    menu.addAction(u"Import"_s);
    menu.popup({100, 100});
    // The menu has to survive the double-click, which is checked at the start of the second round.
    // The ordinary press outside then closes it.
    for (const QEvent::Type type : {QEvent::MouseButtonDblClick, QEvent::MouseButtonPress}) {
        EXPECT_TRUE(menu.isVisible());
        const QPoint outside(-10, -10);
        QMouseEvent event(type, outside, menu.mapToGlobal(outside), Qt::LeftButton, Qt::LeftButton, Qt::NoModifier);
        QApplication::sendEvent(&menu, &event);
    }
    EXPECT_FALSE(menu.isVisible());
}
