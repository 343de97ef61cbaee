#include "generators/UsedFiles.h"

#include <QDir>
#include <QRegularExpression>
#include <QSet>

using namespace Qt::StringLiterals;

namespace {
constexpr auto options = QRegularExpression::MultilineOption | QRegularExpression::UseUnicodePropertiesOption;

/// The file that an import in JavaScript, TypeScript, or Dart refers to. Empty for a package.
QString resolveImport(QString import, const QString& importer, const ProjectPart& part)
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

QSet<QString> declaredIn(const QString& text)
{
    static const QRegularExpression declaration(
        uR"(^(?:@?\w+ +)*(?:class|enum|extension|func?|interface|object|protocol|record|struct|type) +(\w+))"_s,
        options);
    QSet<QString> names;
    for (const QRegularExpressionMatch& match : declaration.globalMatch(text))
        names << match.captured(1);
    return names;
}
} // namespace

QStringList filesUsedBy(const QString& path, const ProjectPart& part)
{
    static const QRegularExpression import(uR"(\b(?:(?:import|from)\s+|require\s*\(\s*)['"]([^'"]+)['"])"_s);
    static const QRegularExpression pythonImport(uR"(^(?:from|import) +(\w[\w.]*))"_s, options);
    static const QRegularExpression word(u"\\w+"_s, options);

    const QString text = part.text(path);
    QStringList used;
    for (const QRegularExpressionMatch& match : import.globalMatch(text))
        used << resolveImport(match.captured(1), path, part);
    for (const QRegularExpressionMatch& match : pythonImport.globalMatch(text))
        used << match.captured(1).replace(u'.', u'/') + u".py"_s;

    QSet<QString> undeclaredNames;
    for (const QRegularExpressionMatch& match : word.globalMatch(text))
        undeclaredNames << match.captured();
    undeclaredNames -= declaredIn(text);
    for (const PlannedFile& other : part.plan) {
        if (declaredIn(part.texts.value(other.path)).intersects(undeclaredNames))
            used << other.path;
    }
    used.removeIf([&](const QString& other) { return other == path || !part.owns(other); });
    used.removeDuplicates();
    return used;
}
