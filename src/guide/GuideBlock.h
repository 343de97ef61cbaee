#pragma once

#include <QList>
#include <QString>

/// A paragraph or other element of the user guide. In the file, it's one line: `bullet: Free to use`, or with a label,
/// `tip: Note | Free to use`. There's no escaping.
struct GuideBlock
{
    enum class Kind { heading, subheading, body, bullet, shortcut, command, tip, code };

    Kind kind = Kind::body;
    QString label = {}; ///< a shortcut's keys, a command's trigger, or a tip's title
    QString text = {};

    bool operator==(const GuideBlock&) const = default;
};

/// Reads the file of a section. "{dictate}", "{type}", "{rewrite}", and "{history}" become the user's keys. Skips empty
/// lines. Throws an Error if a line is of an unknown kind, or lacks its text or label.
QList<GuideBlock> parseGuideBlocks(const QString& file);
