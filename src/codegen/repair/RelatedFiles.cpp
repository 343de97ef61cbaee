/*
 * Collects candidate paths first, then compresses each text and cuts it to a prompt-sized excerpt.
 */
#include "codegen/repair/RelatedFiles.h"

#include "base/Files.h"
#include "base/text/Text.h"
#include "codegen/repair/CodeCompressor.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
QString excerpt(const QString& path, const QString& text)
{
    // The prompt shows more of services and models, because other files call them.
    static const QRegularExpression modelOrService(u"[Ss]ervice|[Mm]odel"_s);
    const QString beginning = firstCharacters(text, path.contains(modelOrService) ? 5000 : 2500);
    // Equal lengths mean that nothing was cut, so no marker is added.
    return beginning.size() == text.size() ? text : beginning + u"\n// ... (file continues)"_s;
}
} // namespace

QMap<QString, QString> getRelatedFiles(const QString& path, const QStringList& used, const ProjectPart& part)
{
    QStringList paths = used.mid(0, 6);
    if (part.file(path).role == FileRole::screen || path.contains(u"/screens/") || path.contains(u"/views/")) {
        for (const PlannedFile& file : part.writtenFiles()) {
            if (file.path != path && part.owns(file.path) &&
                (file.role == FileRole::model || file.path.contains(u"/models/")))
                paths << file.path;
        }
    }
    QMap<QString, QString> related;
    for (const QString& other : std::as_const(paths)) {
        try {
            // Compression comes before the cut, so the limit applies to the compressed text. A
            // file that can't be read takes up none of the eight places, because the right side
            // throws before the map creates an entry. A model that is also a used file just
            // overwrites its own entry.
            if (related.size() < 8)
                related[other] = excerpt(other, CodeCompressor::compressForContext(part.text(other)));
        } catch (const FileError&) {
        }
    }
    return related;
}
