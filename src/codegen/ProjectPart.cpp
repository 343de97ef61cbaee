/*
 * Answers which files belong to a part and what they contain, combining the remembered texts, the
 * scaffold's files and the disk.
 */
#include "codegen/ProjectPart.h"

#include "base/Files.h"

#include <algorithm>
#include <QDir>

bool ProjectPart::owns(const QString& path) const
{
    // Being kept outweighs the rest: a file that the run wrote stops being its own once it's
    // listed in `keptFiles`.
    return (texts.contains(path) || scaffoldFiles.contains(path)) && !keptFiles.contains(path);
}

QString ProjectPart::text(const QString& path) const
{
    if (texts.contains(path) || !scaffoldFiles.contains(path))
        return texts.value(path);
    return QString::fromUtf8(readFile(fullPath(path)));
}

bool ProjectPart::isEdited(const QString& path) const
{
    // A file that the run didn't write, or that has since been deleted, has no current text and so
    // doesn't count as edited.
    const std::optional<QByteArray> currentText =
        texts.contains(path) ? readFileIfPresent(fullPath(path)) : std::nullopt;
    return currentText && currentText->trimmed() != texts[path].toUtf8().trimmed();
}

PlannedFile ProjectPart::file(const QString& path) const
{
    const auto planned = std::ranges::find(plan, path, &PlannedFile::path);
    return planned == plan.end() ? PlannedFile{path} : *planned;
}

QList<PlannedFile> ProjectPart::writtenFiles() const
{
    QList<PlannedFile> files = plan;
    // Kept files stay in the list although the part doesn't own them.
    files.removeIf([&](const PlannedFile& file) { return !owns(file.path) && !keptFiles.contains(file.path); });
    return files;
}

QString ProjectPart::fullPath(const QString& path) const
{
    return QDir(folder).filePath(path);
}
