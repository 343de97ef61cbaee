#pragma once

#include <QString>

/// A file that goes with a question, as text.
struct ChatAttachment
{
    QString name;
    QString content;

    bool operator==(const ChatAttachment&) const = default;
};
