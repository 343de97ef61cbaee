#pragma once

#include <QFileInfo>

/// A proposed change to one file. Paths are absolute.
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
    QString destination;            ///< includes the new file name; empty for the trash
    QString reason;                 ///< shown to the user
    QString original = {};          ///< for the trash: the identical file that stays
    bool isCheckedByDefault = true; ///< false if another program or a backup may need the file

    bool operator==(const OrganizerOperation&) const = default;
};
