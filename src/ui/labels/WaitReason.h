#pragma once

#include <chrono>
#include <QObject>
#include <QStringList>

/// Explains why a model takes longer than usual. All windows that are waiting for a model show it, because a computer
/// that is busy with one request delays the others.
class WaitReason : public QObject
{
    Q_OBJECT

public:
    static WaitReason& shared();

    /// The reason for the first request, which the others are waiting for. Empty if there isn't one.
    QString text() const { return m_texts.value(0); }
    /// Shows the reason after the delay, until the returned object is destroyed.
    [[nodiscard]] std::unique_ptr<QObject> hold(const QString& text, std::chrono::milliseconds delay);

Q_SIGNALS:
    void changed();

private:
    QStringList m_texts;
};
