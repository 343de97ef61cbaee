#include "codegen/repair/RelatedFiles.h"

#include "base/Files.h"
#include "base/text/Text.h"
#include "codegen/repair/CodeCompressor.h"

#include <QDir>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
/// The part's own file that an import in `importer` means; empty for any other.
QString resolve(QString import, const QString& importer, const ProjectPart& part)
{
    if (import.startsWith(u"./") || import.startsWith(u"../"))
        import = QDir::cleanPath(QFileInfo(importer).path() + u'/' + import);
    else if (import.startsWith(u"package:"))
        import = u"lib/"_s + import.section(u'/', 1);
    for (const char* ending : {"", ".js", ".ts", ".tsx", ".jsx", ".json", "/index.js", "/index.ts"}) {
        if (const QString path = import + QLatin1StringView(ending); part.owns(path))
            return path;
    }
    return {};
}

std::optional<QString> readable(const QString& path, const ProjectPart& part)
{
    try {
        return part.text(path);
    } catch (const FileError&) {
        return {};
    }
}
} // namespace

QMap<QString, QString> getRelatedFiles(const QString& path, const ProjectPart& part)
{
    static const QRegularExpression import(uR"(\b(?:(?:import|from)\s+|require\s*\(\s*)['"]([^'"]+)['"])"_s);
    QMap<QString, QString> related;
    const auto add = [&](const QString& other, qsizetype limit) {
        if (!part.owns(other) || other == path || related.contains(other))
            return;
        if (const std::optional<QString> text = readable(other, part))
            related[other] = excerpt(CodeCompressor::compressForContext(*text), limit);
    };
    const QString text = readable(path, part).value_or(QString());
    for (const QRegularExpressionMatch& match : import.globalMatch(text)) {
        const QString other = resolve(match.captured(1), path, part);
        if (related.size() < 6)
            add(other, isModelOrService(other) ? 8000 : 4000);
    }
    static const QRegularExpression pythonImport(uR"(^(?:from|import) +(\w[\w.]*))"_s,
                                                 QRegularExpression::MultilineOption);
    for (const QRegularExpressionMatch& match : pythonImport.globalMatch(text)) {
        if (related.size() < 6)
            add(match.captured(1).replace(u'.', u'/') + u".py"_s, 4000);
    }
    if (part.file(path).role != FileRole::screen && !path.contains(u"/screens/") && !path.contains(u"/views/"))
        return related;
    for (const PlannedFile& file : part.plan) {
        if (related.size() < 8 && (file.role == FileRole::model || file.path.contains(u"/models/")))
            add(file.path, 5000);
    }
    return related;
}

bool isModelOrService(const QString& path)
{
    static const QRegularExpression word(u"[Ss]ervice|[Mm]odel"_s);
    return path.contains(word);
}

QString excerpt(const QString& text, qsizetype limit)
{
    const QString beginning = firstCharacters(text, limit);
    return beginning.size() == text.size() ? text : beginning + u"\n// ... (file continues)"_s;
}
