#include "organizer/DuplicateDetector.h"

#include "base/FileHash.h"

#include <algorithm>
#include <QFileInfo>
#include <QHash>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
using Entries = QList<const DirectoryFileEntry*>;

/// Groups entries that have the same size and the same hash. Leaves out those without a match.
QList<Entries> matchingGroups(const Entries& entries, auto hashOf)
{
    QHash<std::pair<qint64, QByteArray>, Entries> sets;
    for (const DirectoryFileEntry* entry : entries) {
        if (const QByteArray hash = std::invoke(hashOf, entry); !hash.isEmpty())
            sets[{entry->sizeBytes, hash}] << entry;
    }
    QList<Entries> groups;
    std::ranges::copy_if(sets, std::back_inserter(groups), [](const Entries& set) { return set.size() > 1; });
    return groups;
}

DuplicateGroup groupOf(Entries identicalFiles)
{
    // File managers give a copy the original's modification time, and "a (copy).jpg" comes before "a.jpg" in the
    // alphabet, so the creation time has to decide before the path does. Paths are compared as UTF-8, which sorts them
    // by code point.
    std::ranges::sort(identicalFiles, {}, [](const DirectoryFileEntry* entry) {
        return std::tuple(entry->createdDate, entry->birthDate, entry->relativePath.toStdString());
    });
    DuplicateGroup group{.canonical = *identicalFiles.takeFirst(), .duplicates = {}};
    for (const DirectoryFileEntry* entry : std::as_const(identicalFiles))
        group.duplicates << *entry;
    return group;
}

QList<DuplicateGroup> findGroups(const QList<DirectoryFileEntry>& entries, std::stop_token stop)
{
    Entries allEntries;
    for (const DirectoryFileEntry& entry : entries)
        allEntries << &entry;
    const auto wholeHash = [&stop](const DirectoryFileEntry* entry) {
        return entry->isPartialHash ? fileHash(entry->url, entry->sizeBytes, stop) : entry->sha256Hash;
    };

    QList<DuplicateGroup> groups;
    for (const Entries& candidates : matchingGroups(allEntries, &DirectoryFileEntry::sha256Hash)) {
        for (const Entries& identicalFiles : matchingGroups(candidates, wholeHash))
            groups << groupOf(identicalFiles);
    }
    std::ranges::sort(groups, {},
                      [](const DuplicateGroup& group) { return group.canonical.relativePath.toStdString(); });
    return groups;
}

/// Whether the copy has the kind of name that programs choose when they save "photo.jpg" again: "photo_2.jpg" or "photo
/// (copy).jpg". A name with its own words or date was given for a purpose. For example, "Notes Ann.md" may still equal
/// the template it was made from, and "2024-05-02.md" may equal "2024-05.md".
bool isNamedAfter(const QFileInfo& copy, const QFileInfo& original)
{
    const QString name = QRegularExpression::escape(original.completeBaseName());
    const QRegularExpression copyName(
        QRegularExpression::anchoredPattern(uR"(%1(?:[ _-]?\([^()]*\)|(?<!\d)[ _-]\d{1,2})?)"_s.arg(name)));
    return copy.suffix() == original.suffix() && copyName.match(copy.completeBaseName()).hasMatch();
}
} // namespace

Task<QList<DuplicateGroup>> DuplicateDetector::findDuplicates(QList<DirectoryFileEntry> entries, std::stop_token stop)
{
    return onWorker(std::bind_front(findGroups, std::move(entries), std::move(stop)));
}

bool DuplicateDetector::isClutter(const DirectoryFileEntry& duplicate, const DirectoryFileEntry& original)
{
    const QFileInfo copy(duplicate.relativePath), first(original.relativePath);
    return copy.path() == first.path() && isNamedAfter(copy, first);
}
