#pragma once

#include <QString>

/// What an application is used for, if Quorin knows.
enum class ApplicationKind { other, mail, message, slack, terminal, editor, notes, passwords };
constexpr bool hasConversations(ApplicationKind kind)
{
    return kind == ApplicationKind::message || kind == ApplicationKind::slack;
}

/// Which keys paste text in an application.
enum class PasteKeys {
    controlV,
    shiftInsert, ///< Ctrl+V does something else
    pasteKey,    ///< the Paste key that some keyboards have: it never does anything else
    none,        ///< don't press any keys, because each may be a command
};

/// An application with a window on the screen.
struct Application
{
    QString name;             ///< as users know it: "Visual Studio Code"
    QString bundleIdentifier; ///< the same on all systems, for rules and lists: "com.microsoft.VSCode"
    QString nativeIdentifier; ///< how this desktop identifies it: "Code"
    ApplicationKind kind = ApplicationKind::other;
    PasteKeys pasteKeys = PasteKeys::controlV;
    qint64 processId = 0;
    quint32 window = 0; ///< the window's ID

    bool operator==(const Application&) const = default;
};
