/*
 * Finds the installed files for a language, opens decoding sessions with them and keeps loaded
 * models between recordings. `begin` looks up the files at once, but the model is loaded later,
 * when the session runs the function `open` on its worker thread. That function and the unload
 * timer's job share the map of models and use it on that one thread, so it needs no lock. The
 * timer runs from the end of a session until the next `begin`.
 */
#include "platform/linux/speech/LinuxSpeechRecognizer.h"

#include "base/AppPaths.h"
#include "platform/linux/speech/DecodingSession.h"

#include <malloc.h>
#include <QCoreApplication>
#include <QDir>
#include <sys/utsname.h>

using namespace Qt::StringLiterals;

namespace {
QString pathNextToProgram(const QString& name)
{
    return QDir::cleanPath(QCoreApplication::applicationDirPath() + u"/../lib/quorin/"_s + name);
}

QString engineName()
{
    utsname system{};
    uname(&system);
    // On a 64-bit Intel computer, this is `engine-x86_64`, which has to match a section name in
    // the list of speech files.
    return u"engine-"_s + QLatin1StringView(system.machine);
}

SpeechFiles firstOf(const QList<SpeechFiles>& all, auto matches)
{
    const auto found = std::ranges::find_if(all, matches);
    return found == all.end() ? SpeechFiles() : *found;
}
} // namespace

/// The loaded models, which are kept for the next recording.
struct LinuxSpeechRecognizer::LoadedModels
{
    QMap<QString, std::shared_ptr<SherpaModel>> models;

    std::shared_ptr<SpeechDecoder> newDecoder(const SherpaModel::Files& files)
    {
        // `[]` adds a null entry for a new name. A failed load leaves it null, so the next
        // recording tries again, for example after a damaged file was replaced.
        std::shared_ptr<SherpaModel>& model = models[files.model.name];
        if (!model)
            model = SherpaModel::load(files);
        return model ? model->newDecoder() : nullptr;
    }
};

std::unique_ptr<SpeechRecognizer> SpeechRecognizer::forThisDesktop()
{
    return std::make_unique<LinuxSpeechRecognizer>();
}

QStringList LinuxSpeechRecognizer::defaultFolders()
{
    // The user's own folder comes first, so that they can replace a damaged file without being root.
    return {AppPaths::supportDirectory() + u"/speech"_s, pathNextToProgram(u"speech"_s)};
}

LinuxSpeechRecognizer::LinuxSpeechRecognizer(const QStringList& folders, std::chrono::milliseconds unloadDelay)
    : m_folders(folders), m_loadedModels(std::make_shared<LoadedModels>())
{
    m_unloadTimer.setInterval(unloadDelay);
    m_unloadTimer.callOnTimeout([loaded = m_loadedModels] {
        // The job holds the map itself rather than `this`, so it can still run after the
        // recognizer is gone. A decoder that's in use keeps its model alive even when the map is
        // cleared.
        DecodingSession::worker().start([loaded] {
            *loaded = {};
            malloc_trim(0); // otherwise, the heap keeps the memory
        });
    });
}

bool LinuxSpeechRecognizer::knows(const QString& language) const
{
    return filesFor(language).has_value();
}

QString LinuxSpeechRecognizer::languageInstallCommand(const QString& language) const
{
    // Without folders, `find` still returns the sections of the list, so this can name a model
    // that isn't installed.
    const SpeechFiles model =
        firstOf(SpeechFiles::find({}), [&](const SpeechFiles& files) { return files.knows(language); });
    if (model.name.isEmpty())
        return {};
    return pathNextToProgram(u"fetch-speech"_s).replace(u' ', u"\\ "_s) + u' ' + model.name; // escaped for the shell
}

std::unique_ptr<SpeechSession> LinuxSpeechRecognizer::begin(const QString& language, End end)
{
    const auto open = [loaded = m_loadedModels, files = filesFor(language)] {
        return files ? loaded->newDecoder(*files) : nullptr;
    };
    auto session =
        std::make_unique<DecodingSession>(open, qtTrId("speech.damaged").arg(languageInstallCommand(language)), end);
    m_unloadTimer.stop();
    QObject::connect(session.get(), &QObject::destroyed, &m_unloadTimer, qOverload<>(&QTimer::start));
    return session;
}

std::optional<SherpaModel::Files> LinuxSpeechRecognizer::filesFor(const QString& language) const
{
    const QList<SpeechFiles> all = SpeechFiles::find(m_folders);
    // The test for the model includes `isPresent`, so that a missing model doesn't hide a later
    // one that knows the language too.
    const SherpaModel::Files modelFiles{
        firstOf(all, [](const SpeechFiles& files) { return files.name == engineName(); }),
        firstOf(all, [](const SpeechFiles& files) { return files.name == u"detector"; }),
        firstOf(all, [&](const SpeechFiles& files) { return files.isPresent() && files.knows(language); })};
    if (modelFiles.engine.isPresent() && modelFiles.detector.isPresent() && modelFiles.model.isPresent())
        return modelFiles;
    return std::nullopt;
}
