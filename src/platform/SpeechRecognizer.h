#pragma once

#include "platform/Service.h"

#include <QObject>

/// Turns speech into text while it comes in.
class SpeechSession : public QObject
{
    Q_OBJECT

public:
    /// As the microphone records them.
    virtual void add(const QByteArray& samples) = 0;
    /// No more samples come: `ended` follows.
    virtual void finish() = 0;

Q_SIGNALS:
    /// All text so far; its last words can still change.
    void heard(const QString& text);
    /// It has been through the samples so far, and `heard` has told of any words in them.
    void caughtUp();
    /// The whole text; empty when nobody spoke.
    void ended(const QString& text);
    /// Nothing can be written down; `ended` follows. The message is for the user.
    void failed(const QString& message);
};

class SpeechRecognizer : public Service<SpeechRecognizer>
{
public:
    static std::unique_ptr<SpeechRecognizer> forThisDesktop();
    virtual ~SpeechRecognizer() = default;

    /// Whether it can write down this language, such as "en-US".
    virtual bool knows(const QString& language) const = 0;
    /// What the user can run in a terminal so that it knows the language; empty when no model does.
    virtual QString commandToLearn(const QString& language) const = 0;

    /// A session ends when it is told to, or also by itself once the speaker has paused.
    enum class End { whenTold, atPause };
    virtual std::unique_ptr<SpeechSession> begin(const QString& language, End end) = 0;
};
