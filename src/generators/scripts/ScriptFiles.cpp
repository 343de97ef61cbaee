#include "generators/scripts/ScriptFiles.h"

#include "base/text/Text.h"
#include "generators/scripts/ScriptTraits.h"
#include "generators/scripts/ScriptWords.h"

#include <QDir>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
QString baseName(const CodeGenerationRequest& request)
{
    // A combining mark stays or goes with the character before it.
    static const QRegularExpression others(uR"([^\p{L}\p{N}\p{M}_]\p{M}*|^\p{M}+)"_s);
    const QString name = inLowerCase(request.appName).replace(u' ', u'_').remove(others);
    // "import email" would find an "email.py" in the same folder instead of Python's own module.
    const QStringList imported =
        ScriptWords::modules(request.scriptLanguage) + ScriptWords::packages(request.scriptLanguage);
    return imported.contains(name) ? name + u"_script"_s : name;
}
} // namespace

QString ScriptFiles::source(const CodeGenerationRequest& request)
{
    return baseName(request) + traitsOf(request.scriptLanguage).extension.toString();
}

QString ScriptFiles::compiled(const CodeGenerationRequest& request)
{
    const ScriptTraits& traits = traitsOf(request.scriptLanguage);
    if (traits.compile.isEmpty())
        return {};
    const QString name = baseName(request);
    const QString extension = traits.compiledExtension.toString();
    // If the user has a folder with this name, the program gets a different name.
    const bool isFolder = QFileInfo(QDir(request.outputPath).filePath(name + extension)).isDir();
    return name + (isFolder ? u"_program"_s : QString()) + extension;
}

std::optional<ScriptLanguage> ScriptFiles::getLanguage(const QString& extension)
{
    const QString suffix = (extension.startsWith(u'.') ? extension : u'.' + extension).toLower();
    for (size_t i = 0; i < std::size(optionNames<ScriptLanguage>); ++i) {
        const ScriptTraits& traits = traitsOf(ScriptLanguage(i));
        if (traits.extension == suffix || traits.otherExtensions.split(u' ').contains(suffix))
            return ScriptLanguage(i);
    }
    return {};
}
