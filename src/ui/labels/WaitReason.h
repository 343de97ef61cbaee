#pragma once

#include <chrono>
#include <QObject>

/// Explains why a model takes longer than usual. All windows that are waiting for a model show it, because a computer
/// that is busy with one request delays the others.
class WaitReason : public QObject
{
    Q_OBJECT

public:
    /// The windows in which a reason is true. While a dictation waits for an answer in the chat, the chat doesn't.
    enum class Where { everywhere, inChat, outsideChat };

    static WaitReason& shared();

    /// The reason for the first request, which the others are waiting for. Empty if there isn't one.
    QString text(Where window = Where::outsideChat) const;
    /// Shows the reason after the delay, until the returned object is destroyed.
    [[nodiscard]] std::unique_ptr<QObject> hold(const QString& text, std::chrono::milliseconds delay,
                                                Where where = Where::everywhere);

Q_SIGNALS:
    void changed();

private:
    QList<std::pair<QString, Where>> m_reasons;
};
