/*
 * Writes the model's prompt for a batch of files and turns its reply into operations. The two
 * halves are tied together by the relative path: prompt() sends it as "name", and operationOf()
 * looks up each "source" by it. A malformed reply is refused as a whole, while a single unusable
 * proposal is just left out. Sources are taken from the batch, and destinations are built below
 * the root from checked names.
 */
#include "organizer/PlanRequest.h"

#include "ai/ReplyJson.h"
#include "base/Log.h"
#include "base/text/TextTemplate.h"

#include <algorithm>
#include <QDir>
#include <QJsonArray>

using namespace Qt::StringLiterals;

namespace {
// The shifts round down: 1536 bytes become "1KB", and 1048575 bytes become "1023KB".
QString formatSize(qint64 bytes)
{
    if (bytes < 1 << 10)
        return u"%1B"_s.arg(bytes);
    return bytes < 1 << 20 ? u"%1KB"_s.arg(bytes >> 10) : u"%1MB"_s.arg(bytes >> 20);
}

// The isObject() check is needed because toObject() returns an empty object for any other value,
// and all_of() is true for an empty one.
bool isObjectOfStrings(const QJsonValue& value)
{
    const QJsonObject object = value.toObject();
    return value.isObject() &&
           std::all_of(object.begin(), object.end(), [](const auto& member) { return member.isString(); });
}

/// Any file in the folder may contain text that tricks the model into proposing a path outside the folder.
bool isPlainName(const QString& name)
{
    // With a leading dot, the user wouldn't find the file anymore.
    return !name.isEmpty() && !name.startsWith(u'.') && !name.contains(u'/') && !name.contains(QChar::Null);
}

/// In file names from a Mac, accents are separate characters. Models write each accented letter as one.
QString composed(const QString& name)
{
    return name.normalized(QString::NormalizationForm_C);
}

std::optional<OrganizerOperation> operationOf(const QJsonObject& object, const QList<DirectoryFileEntry>& batch,
                                              const QString& root)
{
    // The composed forms serve only for comparison. The operation uses the entry's own path, which
    // keeps the spelling on the disk.
    const auto entry = std::ranges::find(batch, composed(object[u"source"].toString()),
                                         [](const DirectoryFileEntry& file) { return composed(file.relativePath); });
    if (entry == batch.end()) {
        logLine(u"Rejected operation for a source outside the batch"_s);
        return {};
    }
    if (!object.contains(u"reason"))
        return {};
    const QString kind = object[u"op"].toString();
    const QString reason = object[u"reason"].toString();

    if (const QString newName = object[u"newName"].toString(); kind == u"rename" && isPlainName(newName))
        return OrganizerOperation::rename(entry->url, newName, reason);
    // Also reached by a rename with an unusable name. A proposal to trash a file ends here too, so
    // the model can't delete anything.
    if (kind != u"move")
        return {};
    // Skipping empty parts makes "/Photos//a.jpg" the same as "Photos/a.jpg", relative to the
    // root.
    QStringList pieces = object[u"destination"].toString().split(u'/', Qt::SkipEmptyParts);
    if (pieces.size() == 1)
        pieces << entry->relativePath; // the model named only a folder
    // Allows exactly one folder and a file name, so "A/B/c.jpg" is rejected, and so is "../c.jpg"
    // because of its leading dot. "~/Pictures" also has two parts, but would create a folder
    // that's literally called "~".
    if (pieces.size() == 2 && std::ranges::all_of(pieces, isPlainName) && !pieces.first().startsWith(u'~'))
        return OrganizerOperation::move(entry->url, root + u'/' + pieces.join(u'/'), reason);
    logLine(u"[DirectoryOrganizerAIPlanner] Rejected move with invalid destination"_s);
    return {};
}
} // namespace

QString PlanRequest::prompt(const QList<DirectoryFileEntry>& batch, const QString& rootDirectory,
                            const QStringList& existingSubdirs)
{
    QJsonArray files;
    for (const DirectoryFileEntry& entry : batch) {
        files << QJsonObject{{u"name"_s, entry.relativePath},
                             {u"size"_s, formatSize(entry.sizeBytes)},
                             {u"type"_s, entry.fileExtension.isEmpty() ? u"no ext"_s : entry.fileExtension},
                             {u"preview"_s, entry.contentPreview.value_or(QString())}};
    }
    // The model sees only the last part of the root's path: "inbox" for "/data/inbox".
    return TextTemplate(u":/organizer/plan.txt"_s)
        .fill({{u"root"_s, QDir(rootDirectory).dirName()},
               {u"subfolders"_s, QJsonArray::fromStringList(existingSubdirs)},
               {u"files"_s, files}});
}

std::optional<QList<OrganizerOperation>>
PlanRequest::parseOperations(const QString& reply, const QList<DirectoryFileEntry>& batch, const QString& rootDirectory)
{
    const std::optional<QJsonArray> array = arrayIn(reply);
    if (!array || !std::all_of(array->begin(), array->end(), isObjectOfStrings))
        return {};
    QList<OrganizerOperation> operations;
    for (const QJsonValue& object : *array) {
        if (const auto operation = operationOf(object.toObject(), batch, rootDirectory))
            operations << *operation;
    }
    // An empty array is a valid answer: no file needs a change. If there were proposals but none
    // was usable, the reply counts as failed. With one bad proposal out of three, the other two
    // are returned.
    if (operations.isEmpty() && !array->isEmpty())
        return {};
    return operations;
}
