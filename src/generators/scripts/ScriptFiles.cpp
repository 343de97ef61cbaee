#include "generators/scripts/ScriptFiles.h"

#include "generators/scripts/ScriptTraits.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
QString baseName(const CodeGenerationRequest& request)
{
    // A combining mark stays or goes with the character before it.
    static const QRegularExpression others(uR"([^\p{L}\p{N}\p{M}_]\p{M}*|^\p{M}+)"_s);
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

std::optional<ScriptLanguage> ScriptFiles::getLanguage(const QString& extension)
{
    const QString wanted = (extension.startsWith(u'.') ? extension : u'.' + extension).toLower();
    for (size_t i = 0; i < std::size(optionNames<ScriptLanguage>); ++i) {
        const ScriptTraits& traits = traitsOf(ScriptLanguage(i));
        if (traits.extension == wanted || traits.otherExtensions.split(u' ').contains(wanted))
            return ScriptLanguage(i);
    }
    return {};
}
