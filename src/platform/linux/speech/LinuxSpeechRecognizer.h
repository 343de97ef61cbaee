#pragma once

#include "platform/linux/speech/SherpaModel.h"
#include "platform/SpeechRecognizer.h"

#include <QTimer>

/// Writes down speech with the first fetched model that knows the language, and English with PocketSphinx where there
/// is none or it is damaged. It looks anew for each recording, so a model that was just fetched needs no restart. Some
/// time after the last recording, `kept`, it lets the model go, which fills most of the program's memory.
class LinuxSpeechRecognizer : public SpeechRecognizer
{
public:
    struct Folders
    {
        QStringList fetched; ///< where `fetch-speech` may have put its files
        QString sphinx;      ///< PocketSphinx's model
    };

    static Folders usualFolders();

    explicit LinuxSpeechRecognizer(const Folders& folders = usualFolders(),
                                   std::chrono::milliseconds kept = std::chrono::minutes(10));

    bool knows(const QString& language) const override;
    QString commandToLearn(const QString& language) const override;
    std::unique_ptr<SpeechSession> begin(const QString& language, End end) override;

private:
    struct Loaded;

    std::optional<SherpaModel::Files> filesFor(const QString& language) const;
    bool sphinxKnows(const QString& language) const;

    const Folders m_folders;
    /// Only the sessions' worker touches it.
    const std::shared_ptr<Loaded> m_loaded;
    QTimer m_idle; ///< runs since the last recording
};
