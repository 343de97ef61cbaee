#pragma once

#include <QCoreApplication>
#include <QMap>

/// The memory, open files, and threads of a process at one moment.
struct ProcessUse
{
    static ProcessUse of(qint64 process = QCoreApplication::applicationPid());

    struct Thread
    {
        QString name;
        qint64 wakeUps = 0;
    };

    double megabytes = 0;    ///< resident, including the pages of libraries that other programs share
    double ownMegabytes = 0; ///< the part that isn't from files: heaps, stacks, relocated data
    qsizetype openFiles = 0;
    QMap<int, Thread> threads{};

    /// The sum of wake-ups, and the threads that had them: "3 (quorin 1, Thread (pooled) 2)".
    QString wakeUpsSince(const ProcessUse& earlier) const;
};
