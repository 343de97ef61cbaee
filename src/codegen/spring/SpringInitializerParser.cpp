/*
 * Turns a Spring Initializr archive into a configuration. Cheap checks of the header and file size
 * come first, then the unpacked size is measured, and only then is anything written to a new
 * temporary folder. After a search for links, the project is read. A failure at any stage throws
 * and removes the folder; on success it stays, because the configuration points into it.
 */
#include "codegen/spring/SpringInitializerParser.h"

#include "base/EnumTable.h"
#include "base/Files.h"
#include "base/process/Process.h"
#include "codegen/spring/SpringProject.h"

#include <QDirIterator>
#include <QScopeGuard>
#include <QUuid>

using namespace Qt::StringLiterals;
using SpringInitializerParser::ParseError;
using Kind = ParseError::Kind;

namespace {
// This is 52,428,800 bytes, and it limits both the archive itself and its unpacked contents.
constexpr qint64 sizeLimit = 50 << 20; // Initializr's archives are about 100 kB

// The IDs are only marked for translation here and looked up when an error is created.
constexpr auto messages = enumTable<ParseError::Kind, const char*>({
    {ParseError::Kind::extractionFailed, QT_TRID_NOOP("codeGen.spring.extractionFailed")},
    {ParseError::Kind::parseFailure, QT_TRID_NOOP("codeGen.spring.parseFailure")},
    {ParseError::Kind::invalidZipFile, QT_TRID_NOOP("codeGen.spring.invalidZipFile")},
    {ParseError::Kind::missingBuildFile, QT_TRID_NOOP("codeGen.spring.missingBuildFile")},
    {ParseError::Kind::missingProjectRoot, QT_TRID_NOOP("codeGen.spring.missingProjectRoot")},
});

void checkHeader(const QString& path)
{
    QFile archive(path);
    if (!QFileInfo(path).isFile() || !archive.open(QIODevice::ReadOnly))
        throw ParseError(Kind::invalidZipFile);
    const QByteArray header = archive.read(4);
    if (header == "PK\5\6") // the end record of an archive without entries
        throw ParseError(Kind::missingProjectRoot);
    if (header != "PK\3\4")
        throw ParseError(Kind::invalidZipFile);
    if (archive.size() > sizeLimit)
        throw ParseError(Kind::extractionFailed, qtTrId("codeGen.spring.tooLarge"));
}

/// The archive comes in as /dev/stdin, because unzip would treat its name as a pattern.
Task<ProcessResult> runWithArchive(QString script, QString archive, QString folder, std::stop_token stop)
{
    // Bash takes the argument after the script as `$0`, so the path is never parsed as code and
    // may contain spaces or quotes.
    const ProcessCommand command{u"bash"_s, {u"-c"_s, u"exec <\"$0\"; "_s + script, archive}, folder};
    co_return co_await runProcess(command, {.limit = std::chrono::minutes(1)}, stop);
}

Task<> unpack(QString archive, QString folder, std::stop_token stop)
{
    // An archive can lie about its sizes, so its bytes are counted. Even an empty file takes up a block.
    const QString measure = u"bytes=$(unzip -p -P '' /dev/stdin | head -c %1 | wc -c); "
                            u"files=$(unzip -Z1 /dev/stdin | wc -l); echo $((bytes + 4096 * files))"_s;
    // One byte more than the limit is enough to show that the contents are too large, so `head`
    // stops there. With 4096 bytes added per entry, 12,800 empty files just pass and one more is
    // refused.
    const ProcessResult size = co_await runWithArchive(measure.arg(sizeLimit + 1), archive, folder, stop);
    if (!size.succeeded() || size.output.trimmed().toLongLong() > sizeLimit)
        throw ParseError(Kind::extractionFailed, qtTrId("codeGen.spring.tooLarge"));

    // unzip keeps every path inside the folder, and fails if it had to change a path to do so.
    const ProcessResult unzip = co_await runWithArchive(
        u"unzip -o -P '' /dev/stdin; status=$?; chmod -R u+rwX . && exit $status"_s, archive, folder, stop);
    // The status is unzip's, saved before chmod ran. Without chmod, entries lacking owner
    // permissions could block reading or removing the folder.
    if (!unzip.succeeded()) {
        const QString reason = QString::fromUtf8(unzip.errors.isEmpty() ? unzip.output : unzip.errors);
        throw ParseError(Kind::extractionFailed, reason.simplified().left(300));
    }
    // Hidden and System make the search include dot files and links whose target is missing.
    const auto all = QDir::AllEntries | QDir::Hidden | QDir::System | QDir::NoDotAndDotDot;
    for (QDirIterator entries(folder, all, QDirIterator::Subdirectories); entries.hasNext();) {
        // Reading the project later would follow a link out of the folder.
        if (const QFileInfo entry = entries.nextFileInfo(); entry.isSymLink())
            throw ParseError(Kind::extractionFailed, qtTrId("codeGen.spring.link").arg(entry.fileName()));
    }
}

/// The folder itself, or the subfolder where Initializr puts the project.
QString projectRoot(const QDir& folder)
{
    // The folder itself comes first, so a build file at the top wins over one in a subfolder.
    // Deeper levels aren't searched.
    QStringList candidates = {folder.path()};
    for (const QString& name : folder.entryList(QDir::Dirs | QDir::NoDotAndDotDot))
        candidates << folder.filePath(name);
    for (const QString& root : std::as_const(candidates)) {
        if (QFileInfo(root + u"/pom.xml"_s).isFile() || QFileInfo(root + u"/build.gradle"_s).isFile())
            return root;
    }
    throw ParseError(Kind::missingBuildFile);
}
} // namespace

ParseError::ParseError(Kind kind, const QString& detail) : Error(qtTrId(messages[int(kind)]) + detail), kind(kind) {}

Task<SpringInitializerConfig> SpringInitializerParser::parseZipFile(QString path, std::stop_token stop)
{
    checkHeader(path);
    // The commands run inside the temporary folder, where a relative path would point elsewhere.
    const QString archive = QFileInfo(path).absoluteFilePath();
    const QString folder =
        QDir::temp().filePath(u"SpringInit_"_s + QUuid::createUuid().toString(QUuid::WithoutBraces).toUpper());
    // This also fails if the folder exists, so the archive never lands among other files.
    if (!QDir().mkdir(folder, ownerOnly | QFileDevice::ExeOwner))
        throw ParseError(Kind::extractionFailed, qtTrId("codeGen.spring.noFolder").arg(qt_error_string(errno)));
    auto cleanUp = qScopeGuard([&] { QDir(folder).removeRecursively(); });
    co_await unpack(archive, folder, stop);
    SpringInitializerConfig config = co_await onWorker([folder] { return SpringProject::read(projectRoot(folder)); });
    config.zipPath = archive;
    // Nothing after this can fail, so the folder now belongs to the caller.
    cleanUp.dismiss();
    co_return config;
}
