/*
 * Builds the message of an error from its kind: the kind's number picks a translation id from a
 * table, and the subject is appended to the translated text.
 */
#include "knowledge/RAGError.h"

#include "base/EnumTable.h"

namespace {
constexpr auto messages = enumTable<RAGError::Kind, const char*>({
    {RAGError::Kind::fileNotFound, QT_TRID_NOOP("rag.error.fileNotFound")},
    {RAGError::Kind::permissionDenied, QT_TRID_NOOP("rag.error.permissionDenied")},
    {RAGError::Kind::unsupportedFileType, QT_TRID_NOOP("rag.error.unsupportedFileType")},
    {RAGError::Kind::fileTooLarge, QT_TRID_NOOP("rag.error.fileTooLarge")},
    {RAGError::Kind::embeddingFailed, QT_TRID_NOOP("rag.error.embeddingFailed")},
    {RAGError::Kind::indexCorrupted, QT_TRID_NOOP("rag.error.indexCorrupted")},
    {RAGError::Kind::ollamaNotAvailable, QT_TRID_NOOP("rag.error.ollamaNotAvailable")},
    {RAGError::Kind::memoryFull, QT_TRID_NOOP("rag.error.memoryFull")},
});
} // namespace

// Without a subject, trimming removes the joining space. `RAGManager::resumePending` compares a
// stored message with one built this way.
RAGError::RAGError(Kind kind, const QString& subject)
    : Error((qtTrId(messages[int(kind)]) + u' ' + subject).trimmed()), kind(kind)
{
}
