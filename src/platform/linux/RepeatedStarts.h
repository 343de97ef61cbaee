#pragma once

#include "platform/KeyWatcher.h"
#include "platform/KnownPages.h"
#include "platform/linux/OpenCalls.h"

#include <QHash>
#include <QSocketNotifier>

/// Notices when a program is started that's already running, for example by a link to a conversation. The new process
/// passes the link on to the running one and ends. Many programs then open it without asking to be shown. Some desktops
/// pass it on themselves, which counts as well.
class RepeatedStarts : public QObject
{
public:
    /// Watches each program in which the user presses one of Quorin's shortcuts.
    explicit RepeatedStarts(KeyWatcher& shortcuts);
    ~RepeatedStarts() override;

    KeyWatcher::TimePoint lastOf(const Application& application);
    /// When a link last opened a tab in this browser, or a notification a conversation in any program. It may have the
    /// same title as the one before.
    KeyWatcher::TimePoint lastTabIn(const Application& application)
    {
        return isBrowser(application) ? lastOf(application) : m_openCalls.lastOf(application);
    }

private:
    void watch(const Application& application);
    void read();

    struct Program
    {
        qint64 processId = 0;
        KeyWatcher::TimePoint lastStart;
    };
    OpenCalls m_openCalls;
    QHash<int, Program> m_programs; ///< by the kernel's number for the watch
    int m_descriptor;
    QSocketNotifier m_notifier;
};
