#include "quickactions/readme/ReadmeFile.h"

#include "base/Files.h"

#include <QDateTime>
#include <QDir>
#include <QScopeGuard>
#include <QUuid>
#include <unistd.h>

using namespace Qt::StringLiterals;

namespace {
QString generateReadmeFilename(int attempt)
{
    constexpr int maxNumber = 100;
    if (attempt == 0)
        return u"README.md"_s;
    const double number = attempt <= maxNumber ? attempt : double(QDateTime::currentMSecsSinceEpoch()) / 1000;
    return u"README_%1.md"_s.arg(QString::number(number, 'f', QLocale::FloatingPointShortest));
}
} // namespace

QString writeReadme(const QString& folder, const QString& text)
{
    // Check the folder first. If it were gone, `writeFile` would create it again. If it were read-only, the error
    // message would name the temporary file.
    if (::access(QFile::encodeName(folder), W_OK) != 0)
        throw FileError(FileError::Kind::failed, folder, qt_error_string(errno));
    const QDir project(folder);
    // Write to a temporary name first, because only moving a file can fail if the new name is taken.
    const QString draft = project.filePath(u".README-"_s + QUuid::createUuid().toString(QUuid::Id128).left(8));
    writeFile(draft, text.toUtf8());
    const auto cleanUp = qScopeGuard([&] { QFile::remove(draft); });
    for (int attempt = 0;; ++attempt) {
        const QString name = generateReadmeFilename(attempt);
        try {
            moveFile(draft, project.filePath(name));
            return name;
        } catch (const FileError& error) {
            if (error.kind != FileError::Kind::exists)
                throw;
        }
    }
}
