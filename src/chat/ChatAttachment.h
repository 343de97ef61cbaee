#pragma once

#include <QString>

/// A file that goes with a question, as text.
struct ChatAttachment
{
    QString name;
    QString content;
    bool isCut = false; ///< the file has more text

    bool operator==(const ChatAttachment&) const = default;
};
