#pragma once

#include <chrono>
#include <QObject>

/// Keeps two dictations apart. People speak sentence by sentence, and press no key between two of them.
class NextSentence : public QObject
{
public:
    NextSentence();

    /// The text was pasted into this window, after that moment.
    void notePaste(const QString& text, quint32 window, std::chrono::steady_clock::time_point before);

    /// The text, behind a blank if it would run into the last one. The caret stands there as long as the user has
    /// pressed no key or button since, other than for another window of Quorin's.
    QString apart(const QString& text, quint32 window) const;

private:
    /// Whether a key may have moved the caret.
    bool hasTyped() const;

    quint32 m_window = 0; ///< where the caret stands behind a text that needs a blank; 0: nowhere
    std::chrono::steady_clock::time_point m_since;
};
