#include "platform/linux/speech/LinuxSpeechRecognizer.h"

#include "base/AppPaths.h"
#include "platform/linux/speech/DecodingSession.h"
#include "platform/linux/speech/SphinxDecoder.h"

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
    return u"engine-"_s + QLatin1StringView(system.machine);
}

SpeechFiles firstOf(const QList<SpeechFiles>& all, auto matches)
{
    const auto found = std::ranges::find_if(all, matches);
    return found == all.end() ? SpeechFiles() : *found;
}

} // namespace

/// The loaded models, which are kept for the next recording.
struct LinuxSpeechRecognizer::Loaded
{
    QMap<QString, std::shared_ptr<SherpaModel>> models;
    std::shared_ptr<SphinxDecoder> sphinx;

    std::shared_ptr<SpeechDecoder> sherpaDecoder(const SherpaModel::Files& files)
    {
        std::shared_ptr<SherpaModel>& model = models[files.model.name];
        if (!model)
            model = SherpaModel::load(files);
        return model ? model->newDecoder() : nullptr;
    }

    std::shared_ptr<SpeechDecoder> sphinxDecoder(const QString& folder)
    {
        // Either there's no decoder yet, or another recording is still using it.
        if (sphinx.use_count() != 1)
            sphinx = std::make_shared<SphinxDecoder>(folder);
        return sphinx->begin() ? sphinx : nullptr;
    }
};

std::unique_ptr<SpeechRecognizer> SpeechRecognizer::forThisDesktop()
{
    return std::make_unique<LinuxSpeechRecognizer>();
}

LinuxSpeechRecognizer::Folders LinuxSpeechRecognizer::defaultFolders()
{
    // The user's own folder comes first, so that they can replace a damaged file without being root.
    return {{AppPaths::supportDirectory() + u"/speech"_s, pathNextToProgram(u"speech"_s)},
            u"/usr/share/pocketsphinx/model/en-us"_s};
}

LinuxSpeechRecognizer::LinuxSpeechRecognizer(const Folders& folders, std::chrono::milliseconds kept)
    : m_folders(folders), m_loaded(std::make_shared<Loaded>())
{
    m_idle.setSingleShot(true);
    m_idle.setInterval(kept);
    m_idle.callOnTimeout([loaded = m_loaded] {
        DecodingSession::worker().start([loaded] {
            *loaded = {};
            malloc_trim(0); // otherwise, the heap keeps the memory
        });
    });
}

bool LinuxSpeechRecognizer::knows(const QString& language) const
{
    return filesFor(language) || sphinxKnows(language);
}

QString LinuxSpeechRecognizer::languageInstallCommand(const QString& language) const
{
    const SpeechFiles model =
        firstOf(SpeechFiles::find({}), [&](const SpeechFiles& files) { return files.knows(language); });
    if (model.name.isEmpty())
        return {};
    return pathNextToProgram(u"fetch-speech"_s).replace(u' ', u"\\ "_s) + u' ' + model.name; // escaped for the shell
}

std::unique_ptr<SpeechSession> LinuxSpeechRecognizer::begin(const QString& language, End end)
{
    const auto open = [loaded = m_loaded, files = filesFor(language), mayUseSphinx = sphinxKnows(language),
                       sphinx = m_folders.sphinx] {
        const std::shared_ptr<SpeechDecoder> decoder = files ? loaded->sherpaDecoder(*files) : nullptr;
        return !decoder && mayUseSphinx ? loaded->sphinxDecoder(sphinx) : decoder;
    };
    auto session =
        std::make_unique<DecodingSession>(open, qtTrId("speech.damaged").arg(languageInstallCommand(language)), end);
    m_idle.stop();
    QObject::connect(session.get(), &QObject::destroyed, &m_idle, qOverload<>(&QTimer::start));
    return session;
}

std::optional<SherpaModel::Files> LinuxSpeechRecognizer::filesFor(const QString& language) const
{
    const QList<SpeechFiles> all = SpeechFiles::find(m_folders.fetched);
    const SherpaModel::Files found{
        firstOf(all, [](const SpeechFiles& files) { return files.name == engineName(); }),
        firstOf(all, [](const SpeechFiles& files) { return files.name == u"detector"; }),
        firstOf(all, [&](const SpeechFiles& files) { return files.isPresent() && files.knows(language); })};
    if (found.engine.isPresent() && found.detector.isPresent() && found.model.isPresent())
        return found;
    return std::nullopt;
}

bool LinuxSpeechRecognizer::sphinxKnows(const QString& language) const
{
    return QLocale(language).language() == QLocale::English && QFile::exists(m_folders.sphinx + "/en-us.lm.bin"_L1);
}
