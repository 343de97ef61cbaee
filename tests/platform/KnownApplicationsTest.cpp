/*
 * Checks how the class of a window leads to an application's kind, paste keys and name. The first
 * test covers programs that Quorin knows itself, whose X11 and Wayland names must give the same
 * application. The second writes desktop entries to the user's applications folder and expects the
 * kind to follow from their categories.
 */
#include "platform/KnownApplications.h"

#include "base/Files.h"

#include <gtest/gtest.h>
#include <QStandardPaths>

using namespace Qt::StringLiterals;

TEST(KnownApplicationsTest, RecognizesX11AndWaylandNames)
{
    const struct
    {
        QString fromX11;
        QString ofWayland;
        ApplicationKind kind;
        // Rows that leave this out expect Ctrl+V. The terminals and Emacs state their own keys.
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
        // The names are compared through the identifier: `Kgx` and `org.gnome.Console`, for
        // example, must both lead to the same one. The kind and keys are then checked for the
        // Wayland name alone.
        EXPECT_EQ(application.bundleIdentifier, applicationOfClass(fromX11).bundleIdentifier) << qPrintable(ofWayland);
        EXPECT_EQ(application.kind, kind) << qPrintable(ofWayland);
        EXPECT_EQ(application.pasteKeys, pasteKeys) << qPrintable(ofWayland);
    }
    for (const QString& name :
         {u"org.gnome.World.Secrets"_s, u"Nm-connection-editor"_s, u"kded5"_s, u"org.kde.ksecretd"_s})
        EXPECT_EQ(applicationOfClass(name).kind, ApplicationKind::passwords) << qPrintable(name);
    // This program isn't in the table above. Its name is the last part of its class.
    EXPECT_EQ(applicationOfClass(u"org.gnome.Calculator"_s).name, u"Calculator");
}

TEST(KnownApplicationsTest, AsksTheDesktopAboutOtherPrograms)
{
    using enum ApplicationKind;
    // The class often differs from the entry's file name. `Gajim` must find `org.gajim.Gajim`,
    // `edu-rice-cs-drjava-DrJava` must find `drjava`, and jEdit's entry names its class itself.
    // `TextEditor` makes an editor only together with `Development`, so Pluma stays `other`. The
    // player's `Email` belongs to an action, not to the program, and must be ignored.
    const struct
    {
        QString entry;
        QByteArray content;
        QString windowClass;
        ApplicationKind kind;
        // Independent of the kind: Pluma is `other` and has a single text, while Gajim is a
        // messenger without one.
        bool hasSingleText = false;
    } cases[] = {
        {u"org.gajim.Gajim"_s, "Categories=Network;InstantMessaging;GTK;Chat;", u"Gajim"_s, message},
        {u"io.github.Hexchat"_s, "Categories=GTK;Network;IRCClient;", u"io.github.Hexchat"_s, message},
        {u"org.desktop.Balsa"_s, "Categories=GNOME;GTK;Network;Email;", u"Balsa"_s, mail, true},
        {u"guake"_s, "Categories=GNOME;GTK;System;Utility;TerminalEmulator;", u"Guake"_s, terminal},
        {u"codeblocks"_s, "Categories=Development;IDE;GTK;", u"Codeblocks"_s, editor, true},
        {u"jedit"_s, "StartupWMClass=org-gjt-sp-jedit-jEdit\nCategories=Development;TextEditor", // no line break
         u"org-gjt-sp-jedit-jEdit"_s, editor, true},
        {u"drjava"_s, "Categories=Development;IDE;", u"edu-rice-cs-drjava-DrJava"_s, editor, true},
        {u"sqlitebrowser"_s, "Categories=Development;Utility;Database;", u"sqlitebrowser"_s, editor, true},
        {u"pluma"_s, "Categories=GTK;Utility;TextEditor;", u"Pluma"_s, other, true},
        {u"player"_s, "Name=Player\n\n[Desktop Action New]\nCategories=Email;", u"player"_s, other},
    };
    const QString folder = QStandardPaths::writableLocation(QStandardPaths::ApplicationsLocation);
    // All entries are written before the first lookup, so each class has to find its own among
    // them. The line above the group's header must not disturb the reading.
    for (const auto& row : cases)
        writeFile(folder + u'/' + row.entry + u".desktop"_s,
                  "#!/usr/bin/env xdg-open\n\n[Desktop Entry]\n" + row.content);
    for (const auto& row : cases) {
        const Application application = applicationOfClass(row.windowClass);
        EXPECT_EQ(application.kind, row.kind) << qPrintable(row.windowClass);
        EXPECT_EQ(hasSingleText(application), row.hasSingleText) << qPrintable(row.windowClass);
    }
    EXPECT_EQ(applicationOfClass({}).kind, other) << "some windows have no class";
}
