#pragma once

#include "platform/SpeechRecognizer.h"

#include <QPointer>

/// Collects samples. The test provides the words by emitting `heard` and `ended`.
class ScriptedSpeechSession : public SpeechSession
{
public:
    QByteArray samples;
    bool isFinished = false;

    void add(const QByteArray& newSamples) override { samples += newSamples; }
    void finish() override { isFinished = true; }
};

class ScriptedSpeechRecognizer : public SpeechRecognizer
{
public:
    QStringList languages{QStringLiteral("en-US")};
    QString installCommand;
    /// The arguments that the last session was started with, and the session itself, or null if it no longer exists.
    QString language;
    End end = End::onRequest;
    QPointer<ScriptedSpeechSession> session;

    bool knows(const QString& requestedLanguage) const override { return languages.contains(requestedLanguage); }
    QString languageInstallCommand(const QString&) const override { return installCommand; }

    std::unique_ptr<SpeechSession> begin(const QString& newLanguage, End newEnd) override
    {
        language = newLanguage;
        end = newEnd;
        auto created = std::make_unique<ScriptedSpeechSession>();
        session = created.get();
        return created;
    }
};
