#pragma once

#include <QString>

/// A file that is sent with a question as text.
struct ChatAttachment
{
    QString name;
    QString content;
    bool isCut = false; ///< only the beginning of the file's text is included

    bool operator==(const ChatAttachment&) const = default;
};
