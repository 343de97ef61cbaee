#pragma once

#include <QRegularExpression>

/// What a reply must be like to count as a source of a language that has views.
struct ReplyCheck
{
    QString logTag;
    QString language;
    QRegularExpression keyword; ///< that every source has
    QRegularExpression view;    ///< marks a source that must show something
    QRegularExpression content; ///< that it may show
    QString emptyView;          ///< what the system log says of one that shows nothing

    /// `code` is the text without comments and strings. The system log tells why a reply doesn't pass.
    bool passes(const QString& code) const;
};
