#pragma once

#include "base/Task.h"

#include <QHash>

class OrganizerRun;

/// Organizes a folder by a plan that the user approves, one run at a time.
class DirectoryOrganizerController : public QObject
{
    Q_OBJECT

public:
    static DirectoryOrganizerController& shared();

    /// Starts a run by asking for the folder. If a run is already in progress, brings it to the front.
    void startOrganize();
    bool isRunning() const { return m_run; }

    /// Cancels the run, and waits until the current file is done.
    Task<> shutDown();

Q_SIGNALS:
    void runEnded();
    /// Maps old paths to new ones. A duplicate in the trash is mapped to its original.
    void filesMoved(const QHash<QString, QString>& newPaths);

private:
    Task<> organize();

    OrganizerRun* m_run = nullptr; ///< owned by `organize`
};
