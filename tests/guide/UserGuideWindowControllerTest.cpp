/*
 * Drives the guide window through the child widgets it really creates and checks scrolling, layout
 * and the button for the online documentation. The suite installs a scripted workspace and desktop
 * once, before any window is created, and `desktop` lets a test read which addresses were opened.
 * Sizes and scroll ranges mean little until the event loop has run, so tests that depend on them
 * call layOut() after showing or changing the window.
 */
#include "guide/UserGuideWindowController.h"
#include "platform/KeyWatcher.h"

#include "support/Await.h"
#include "support/Installed.h"
#include "support/ScriptedDesktop.h"
#include "support/ScriptedWorkspace.h"
#include "support/ShownAlert.h"
#include "ui/Theme.h"

#include <gtest/gtest.h>
#include <QLabel>
#include <QListWidget>
#include <QPushButton>
#include <QScrollArea>
#include <QScrollBar>
#include <QTranslator>

using namespace Qt::StringLiterals;

namespace {
// Gives every ID that starts with "userGuide." the same long text. For other IDs it returns a null
// string, with which Qt goes on to the next translator or the source text.
struct WordyLanguage : QTranslator
{
    // A QTranslator that has loaded no file counts as empty, and installTranslator() announces no
    // language change for an empty one.
    bool isEmpty() const override { return false; }
    QString translate(const char*, const char* id, const char*, int) const override
    {
        return QByteArrayView(id).startsWith("userGuide.") ? u"Vollständiges Verzeichnis aller gesprochenen Befehle"_s
                                                           : QString();
    }
};

// The page's parent is the viewport of the scroll area, which the width check below relies on.
QWidget* pageOf(const QWidget& window)
{
    return window.findChild<QScrollArea*>()->widget();
}

QStringList textsOf(const QWidget& window)
{
    QStringList texts;
    for (const auto* label : pageOf(window)->findChildren<QLabel*>())
        texts << label->text();
    return texts;
}

/// Nested layouts need one turn of the event loop per level.
void layOut()
{
    for (int level = 0; level < 6; ++level)
        QCoreApplication::processEvents();
}
} // namespace

class UserGuideWindowControllerTest : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        install<Workspace, ScriptedWorkspace>();
        desktop = install<Desktop, ScriptedDesktop>();
        Theme::applyAppearance();
    }

    static inline ScriptedDesktop* desktop;
};

TEST_F(UserGuideWindowControllerTest, RestoresTheScrollPositionWhenReopened)
{
    KeyWatcher::shared().setHoldKey(u"Super_R"_s);
    UserGuideWindowController window;
    window.showWindow();
    EXPECT_EQ(textsOf(window).first(), u"Getting Started"_s);
    // The text has to follow the hold key set above: Super_R becomes "right Super".
    EXPECT_TRUE(textsOf(window).contains(u"right Super + Shift"_s));

    QScrollBar* bar = window.findChild<QScrollArea*>()->verticalScrollBar();
    // setValue() limits its argument to the current range, so the page needs its full height
    // before 100 can be set.
    layOut();
    bar->setValue(100);
    window.close();
    window.showWindow();
    layOut();
    EXPECT_EQ(bar->value(), 100);

    // Another section starts at the top instead of taking over the position 100.
    window.findChild<QListWidget*>()->setCurrentRow(5);
    layOut();
    EXPECT_EQ(textsOf(window).first(), u"Commands Reference"_s);
    EXPECT_TRUE(textsOf(window).contains(u"\"fix this code\""_s));
    EXPECT_EQ(bar->value(), 0);
}

TEST_F(UserGuideWindowControllerTest, FitsLongTextInSmallWindows)
{
    KeyWatcher::shared().setHoldKey(u"XF86AudioRaiseVolume"_s);
    WordyLanguage language;
    // Installed before the window exists, so that texts fetched in its constructor are long too.
    QCoreApplication::installTranslator(&language);
    UserGuideWindowController window;
    // Qt doesn't make the window smaller than its minimum size, so this asks for the smallest one
    // possible.
    window.resize(1, 1);
    window.showWindow();
    auto* sidebar = window.findChild<QListWidget*>();
    for (int row = 0; row < sidebar->count(); ++row) {
        sidebar->setCurrentRow(row);
        layOut();
        const QWidget* page = pageOf(window);
        EXPECT_LE(page->width(), page->parentWidget()->width()) << "section " << row;
        for (const auto* label : page->findChildren<QLabel*>()) {
            EXPECT_GE(label->width(), label->minimumSizeHint().width()) << label->text().toStdString();
            // A label that is lower than its wrapped text needs at this width would cut off lines.
            EXPECT_GE(label->height(), label->heightForWidth(label->width())) << label->text().toStdString();
        }
    }
}

TEST_F(UserGuideWindowControllerTest, OpensTheOnlineDocumentation)
{
    // Without a site in the options there is no button at all.
    EXPECT_FALSE(UserGuideWindowController().findChild<QPushButton*>());
    UserGuideWindowController window({.site = u"https://quorin.test"_s});
    window.showWindow();
    window.findChild<QPushButton*>()->click();
    // Stops the test on failure, because first() must not be called on an empty list.
    ASSERT_TRUE(waitUntil([] { return desktop->opened.size() == 1; }));
    const QUrl address = desktop->opened.first();
    EXPECT_EQ(address.scheme(), u"https"_s);
    EXPECT_EQ(address.fileName(), u"docs"_s);
    EXPECT_FALSE(shownAlert());

    // The second click can't open anything, so the alert has to quote the address that the first
    // click opened.
    desktop->hasPrograms = false;
    window.findChild<QPushButton*>()->click();
    ASSERT_TRUE(waitUntil(shownAlert));
    EXPECT_TRUE(shownText().contains(address.toString()));
    shownAlert()->reject();
    layOut();
}
