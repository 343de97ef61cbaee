#pragma once

#include "base/Task.h"
#include "platform/linux/speech/SherpaModel.h"
#include "platform/SpeechRecognizer.h"

/// Recognizes speech with the first installed model that knows the language. It searches again for each recording, so a
/// new model works without a restart. When there hasn't been a recording for the time `unloadDelay`, the model is
/// unloaded, because it takes up most of Quorin's memory.
class LinuxSpeechRecognizer : public SpeechRecognizer
{
public:
    /// Where `fetch-speech` may have put its files.
    static QStringList defaultFolders();

    explicit LinuxSpeechRecognizer(const QStringList& folders = defaultFolders(),
                                   std::chrono::milliseconds unloadDelay = std::chrono::minutes(10));

    bool knows(const QString& language) const override;
    QString languageInstallCommand(const QString& language) const override;
    std::unique_ptr<SpeechSession> begin(const QString& language, End end) override;

private:
    struct LoadedModels;

    std::optional<SherpaModel::Files> filesFor(const QString& language) const;

    const QStringList m_folders;
    /// Only used on the sessions' worker thread.
    const std::shared_ptr<LoadedModels> m_loadedModels;
    SingleShotTimer m_unloadTimer; ///< started after each recording
};
