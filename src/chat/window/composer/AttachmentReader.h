#pragma once

#include "base/Error.h"
#include "base/Task.h"
#include "chat/ChatAttachment.h"

/// The text of a file that is to go with a question.
namespace AttachmentReader {

/// What can't go with a question, in words for the user: "photo.png is neither a text nor a PDF file."
class Refused : public Error
{
public:
    using Error::Error;
};

/// Reads as much of the file as a question can take, however large it is; throws `Refused`.
Task<ChatAttachment> read(QString path, std::stop_token stop = {});

} // namespace AttachmentReader
