#pragma once

#include <QList>
#include <QString>

/// One piece of a section of the user guide, and one line of its file: `bullet: Free to use`, or with a label before
/// the text, `tip: Note | Free to use`. Nothing is escaped.
struct GuideBlock
{
    enum class Kind { heading, subheading, body, bullet, shortcut, command, tip, code };

    Kind kind = Kind::body;
    QString label = {}; ///< the keys of a shortcut, the trigger of a command, the title of a tip
    QString text = {};

    bool operator==(const GuideBlock&) const = default;
};

/// The blocks of a section's file, with the user's keys for "{dictate}", "{type}", "{rewrite}" and "{history}". Empty
/// lines are passed over. Throws an Error at a line of no known kind, or without its text or label.
QList<GuideBlock> parseGuideBlocks(const QString& file);
