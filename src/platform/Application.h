#pragma once

#include <QString>

/// What people write in an application, as far as that is known.
enum class ApplicationKind { other, mail, message, slack, terminal, editor, notes, passwords };

/// The keys by which an application pastes.
enum class PasteKeys {
    controlV,
    shiftInsert, ///< Ctrl+V means something else
    none,        ///< each key may be a command
};

/// An application with a window on the screen.
struct Application
{
    QString name;             ///< as the user knows it: "Visual Studio Code"
    QString bundleIdentifier; ///< by which rules and lists know it on every system: "com.microsoft.VSCode"
    QString nativeIdentifier; ///< by which this desktop knows it: "Code"
    ApplicationKind kind = ApplicationKind::other;
    PasteKeys pasteKeys = PasteKeys::controlV;
    qint64 processId = 0;
    quint32 window = 0; ///< the one that was in front

    bool operator==(const Application&) const = default;
};
