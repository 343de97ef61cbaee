#pragma once

#include "platform/Service.h"

#include <QObject>

/// Turns speech into text while the user is speaking.
class SpeechSession : public QObject
{
    Q_OBJECT

public:
    /// Takes samples in the microphone's format.
    virtual void add(const QByteArray& samples) = 0;
    /// Call this after the last samples. `ended` will follow.
    virtual void finish() = 0;

Q_SIGNALS:
    /// The complete text so far. Its last words may still change.
    void heard(const QString& text);
    /// All samples so far have been processed, and `heard` has been sent for any words in them.
    void caughtUp();
    /// The final text. Empty if nobody spoke.
    void ended(const QString& text);
    /// Recognition isn't possible, and `ended` will follow. The message is for the user.
    void failed(const QString& message);
};

class SpeechRecognizer : public Service<SpeechRecognizer>
{
public:
    static std::unique_ptr<SpeechRecognizer> forThisDesktop();
    virtual ~SpeechRecognizer() = default;

    /// Whether the recognizer understands this language, such as "en-US".
    virtual bool knows(const QString& language) const = 0;
    /// The command that users can run in a terminal to add this language. Empty if there's no model for it.
    virtual QString languageInstallCommand(const QString& language) const = 0;

    /// Whether a session only ends when it's told to, or also when the speaker pauses.
    enum class End { onRequest, onPause };
    virtual std::unique_ptr<SpeechSession> begin(const QString& language, End end) = 0;
};
