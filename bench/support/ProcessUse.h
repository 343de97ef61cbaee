#pragma once

#include <QCoreApplication>
#include <QMap>

/// What a process holds of the machine at one moment.
struct ProcessUse
{
    static ProcessUse of(qint64 process = QCoreApplication::applicationPid());

    struct Thread
    {
        QString name;
        qint64 wakeUps = 0;
    };

    double megabytes = 0;    ///< resident, with the pages of libraries that others share
    double ownMegabytes = 0; ///< of these, what no file holds: heaps, stacks, relocated data
    qsizetype openFiles = 0;
    QMap<int, Thread> threads{};

    /// Their sum and the threads that had them: "3 (quorin 1, Thread (pooled) 2)".
    QString wakeUpsSince(const ProcessUse& earlier) const;
};
