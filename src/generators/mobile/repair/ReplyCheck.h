#pragma once

#include <QRegularExpression>

/// What a reply has to contain to be a valid source, in languages with views.
struct ReplyCheck
{
    QString logTag;
    QString language;
    QRegularExpression keyword; ///< appears in every source
    QRegularExpression view;    ///< recognizes a source that has to show something
    QRegularExpression content; ///< recognizes something to show
    QString emptyView;          ///< what the system log says about a view that shows nothing

    /// `code` is the text without comments and strings. If the reply doesn't pass, the system log says why.
    bool passes(const QString& code) const;
};
