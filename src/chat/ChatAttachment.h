#pragma once

#include <QString>

/// A file that is sent with a question as text.
struct ChatAttachment
{
    QString name;
    QString content;
    bool isCut = false; ///< the file has more text than this

    bool operator==(const ChatAttachment&) const = default;
};
