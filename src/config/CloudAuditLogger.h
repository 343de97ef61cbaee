#pragma once

#include "base/Task.h"
#include "config/AIProvider.h"

/// The organization's record of what was sent to cloud models, and what automation decided. There's a plain text file
/// for each day. It begins with the computer's identity, and only the user can read it. Does nothing unless the
/// organization has turned it on.
class CloudAuditLogger
{
public:
    static CloudAuditLogger& shared();

    CloudAuditLogger(QString folder, bool isEnabled);

    /// Returns immediately. Blocks are written in the order of the calls.
    void append(QString block);
    void logPrompt(AIProvider provider, const QString& model, const QString& prompt);

    /// Finishes when everything has been written.
    Task<> flush();

private:
    QString m_folder;
    bool m_isEnabled;
    /// Has a single thread, so that the blocks are written in order.
    QThreadPool m_writer;
};
