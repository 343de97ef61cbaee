#pragma once

#include "base/Task.h"
#include "config/AIProvider.h"

/// The organisation's record of what was sent to cloud models and what automation decided: one plain text file a day,
/// which begins with the machine's identity and is readable by the user alone. Does nothing unless the organisation has
/// switched it on.
class CloudAuditLogger
{
public:
    static CloudAuditLogger& shared();

    CloudAuditLogger(QString folder, bool isEnabled);

    /// Returns at once; blocks are written one after the other, in the order given.
    void append(QString block);
    void logPrompt(AIProvider provider, const QString& model, const QString& prompt);

    /// Ends when everything given so far is written.
    Task<> flush();

private:
    QString m_folder;
    bool m_isEnabled;
    /// Has one thread, which keeps the order.
    QThreadPool m_writer;
};
