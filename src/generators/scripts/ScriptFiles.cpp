#include "generators/scripts/ScriptFiles.h"

#include "generators/scripts/ScriptTraits.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
QString baseName(const CodeGenerationRequest& request)
{
    static const QRegularExpression others(uR"([^\p{L}\p{N}_])"_s);
    return request.appName.toLower().replace(u' ', u'_').remove(others);
}
} // namespace

QString ScriptFiles::source(const CodeGenerationRequest& request)
{
    return baseName(request) + traitsOf(request.scriptLanguage).extension.toString();
}

QString ScriptFiles::compiled(const CodeGenerationRequest& request)
{
    const ScriptTraits& traits = traitsOf(request.scriptLanguage);
    return traits.compile.isEmpty() ? QString() : baseName(request) + traits.compiledExtension.toString();
}

ScriptLanguage ScriptFiles::languageOf(const QString& path)
{
    int language = 0;
    while (!path.endsWith(traitsOf(ScriptLanguage(language)).extension))
        ++language;
    return ScriptLanguage(language);
}
