#pragma once

#include <QFileInfo>

/// One proposed change to one file. Paths are absolute.
struct OrganizerOperation
{
    enum class Kind { move, rename, trash };

    static OrganizerOperation move(const QString& source, const QString& destination, const QString& reason)
    {
        return {Kind::move, source, destination, reason};
    }
    static OrganizerOperation rename(const QString& source, const QString& newName, const QString& reason)
    {
        return {Kind::rename, source, QFileInfo(source).path() + u'/' + newName, reason};
    }
    static OrganizerOperation trash(const QString& source, const QString& original, const QString& reason)
    {
        return {Kind::trash, source, {}, reason, original};
    }

    Kind kind = Kind::move;
    QString source;
    QString destination;   ///< with the file's new name; empty for the trash
    QString reason;        ///< for the user
    QString original = {}; ///< for the trash: the equal file that stays
    bool isTicked = true;  ///< at first; what another program or a backup may need is left to the user

    bool operator==(const OrganizerOperation&) const = default;
};
