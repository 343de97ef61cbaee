#include "platform/KnownApplications.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(KnownApplicationsTest, RecognizesX11AndWaylandNames)
{
    const struct
    {
        QString fromX11;
        QString ofWayland;
        ApplicationKind kind;
        PasteKeys pasteKeys = PasteKeys::controlV;
    } cases[] = {
        {u"gnome-text-editor"_s, u"org.gnome.TextEditor"_s, ApplicationKind::other},
        {u"kwrite"_s, u"org.kde.kwrite"_s, ApplicationKind::editor},
        {u"Code"_s, u"code-url-handler"_s, ApplicationKind::editor},
        {u"Slack"_s, u"com.slack.Slack"_s, ApplicationKind::slack},
        {u"Geary"_s, u"org.gnome.Geary"_s, ApplicationKind::mail},
        {u"Kgx"_s, u"org.gnome.Console"_s, ApplicationKind::terminal, PasteKeys::shiftInsert},
        {u"konsole"_s, u"org.kde.konsole"_s, ApplicationKind::terminal, PasteKeys::shiftInsert},
        {u"Gnome-terminal"_s, u"org.gnome.Terminal"_s, ApplicationKind::terminal, PasteKeys::shiftInsert},
        {u"Emacs"_s, u"org.gnu.emacs"_s, ApplicationKind::editor, PasteKeys::shiftInsert},
        {u"KeePassXC"_s, u"org.keepassxc.KeePassXC"_s, ApplicationKind::passwords},
    };
    for (const auto& [fromX11, ofWayland, kind, pasteKeys] : cases) {
        const Application application = applicationOfClass(ofWayland);
        EXPECT_EQ(application.bundleIdentifier, applicationOfClass(fromX11).bundleIdentifier) << qPrintable(ofWayland);
        EXPECT_EQ(application.kind, kind) << qPrintable(ofWayland);
        EXPECT_EQ(application.pasteKeys, pasteKeys) << qPrintable(ofWayland);
    }
    EXPECT_EQ(applicationOfClass(u"org.gnome.World.Secrets"_s).kind, ApplicationKind::passwords);
    EXPECT_EQ(applicationOfClass(u"org.codeberg.dnkl.foot"_s).kind, ApplicationKind::terminal);
    EXPECT_EQ(applicationOfClass(u"org.gnome.Calculator"_s).name, u"Calculator");
}
