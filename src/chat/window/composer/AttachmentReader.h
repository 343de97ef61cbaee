#pragma once

#include "base/Error.h"
#include "base/Task.h"
#include "storage/ChatAttachment.h"

/// Reads the text of a file that is attached to a question.
namespace AttachmentReader {

/// Why a file can't be attached, as a message for the user: "“photo.png” isn't a text or PDF file."
class Refused : public Error
{
public:
    using Error::Error;
};

/// Reads as much of the file as fits into a question, no matter how large it is. Throws `Refused`.
Task<ChatAttachment> read(QString path, std::stop_token stop = {});

} // namespace AttachmentReader
