#pragma once

#include "base/Task.h"

#include <optional>
#include <QObject>
#include <QRect>

/// The windows of all programs, as the desktop's shell tells of them: a script of KWin's or an extension of GNOME's. It
/// tells of each change, so that nobody has to wait for an answer.
class ShellWindows : public QObject
{
    Q_OBJECT

public:
    static ShellWindows& shared();

    struct Window
    {
        quint32 id = 0; ///< its X11 window, or a number that no X11 window has
        QString className;
        QString title;
        qint64 processId = 0;
        QRect place;
        bool isAbove = false;
        bool isMinimized = false;
    };

    /// Whether the shell tells anything.
    bool isAvailable() const;
    std::optional<Window> front() const;
    /// The topmost first.
    QList<Window> shown() const;
    /// True once it has the keyboard.
    Task<bool> activate(quint32 id);
    /// When the pointer last moved, as far as the shell tells. Who hasn't moved it can't have clicked elsewhere.
    std::chrono::steady_clock::time_point lastPointed() const;

Q_SIGNALS:
    void frontChanged();
};
