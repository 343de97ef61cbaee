#include "knowledge/RAGError.h"

namespace {
constexpr const char* messages[] = {
    QT_TRID_NOOP("rag.error.fileNotFound"),        QT_TRID_NOOP("rag.error.permissionDenied"),
    QT_TRID_NOOP("rag.error.unsupportedFileType"), QT_TRID_NOOP("rag.error.fileTooLarge"),
    QT_TRID_NOOP("rag.error.embeddingFailed"),     QT_TRID_NOOP("rag.error.indexCorrupted"),
    QT_TRID_NOOP("rag.error.ollamaNotAvailable"),
};
} // namespace

RAGError::RAGError(Kind kind, const QString& subject)
    : Error((qtTrId(messages[int(kind)]) + u' ' + subject).trimmed()), kind(kind)
{
}
