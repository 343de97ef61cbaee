#pragma once

#include <chrono>
#include <QObject>
#include <QStringList>

/// Why whoever waits for a model waits longer than usual. All windows that show such a wait say it, since a machine
/// that is busy with one request holds up the others.
class WaitReason : public QObject
{
    Q_OBJECT

public:
    static WaitReason& shared();

    /// Of the first request, for which the others wait; empty while there is none.
    QString words() const { return m_words.value(0); }
    /// It holds from the delay on, until what this returns is destroyed.
    [[nodiscard]] std::unique_ptr<QObject> hold(const QString& words, std::chrono::milliseconds delay);

Q_SIGNALS:
    void changed();

private:
    QStringList m_words;
};
