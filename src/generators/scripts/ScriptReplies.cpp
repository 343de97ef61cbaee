#include "generators/scripts/ScriptReplies.h"

#include "base/text/Text.h"
#include "codegen/files/replies/CodeParser.h"
#include "generators/scripts/ScriptTraits.h"
#include "generators/scripts/ScriptWords.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
/// Finds a comment that a model left where code should be. Empty if there's none.
QString placeholder(const QString& code, ScriptLanguage language)
{
    // Anywhere else, a comment after `pass` only explains what the code ignores.
    static const QRegularExpression emptyFunction(uR"(\bdef .*:\s*\Kpass  #)"_s);
    const QString found = CodeParser::placeholder(code, traitsOf(language).comment.toString());
    return found.isEmpty() && language == ScriptLanguage::python ? emptyFunction.match(code).captured() : found;
}

/// "python" for "#!/usr/bin/env -S python3 -u", even below a title. Empty if there's no such line.
QString interpreterIn(const QString& code)
{
    static const QRegularExpression program(
        uR"(\A(?:(?:#(?!!)|//).*\n|\s*\n)*+#!\s*(?:\S*/env\s+(?:-\S+\s+)*)?(?:\S*/)?([a-z]+))"_s);
    return program.match(code).captured(1);
}

/// The language that the `#!` line names, if it's a different one.
std::optional<ScriptLanguage> otherLanguage(const QString& code, ScriptLanguage language)
{
    const QString interpreter = interpreterIn(code);
    for (size_t i = 0; i < std::size(optionNames<ScriptLanguage>) && !interpreter.isEmpty(); ++i) {
        const auto other = ScriptLanguage(i);
        if (other != language && interpreterIn(traitsOf(other).firstLine.toString()) == interpreter)
            return other;
    }
    return {};
}

/// How a language's scripts start doing something. Models tend to forget this after writing their functions.
struct EntryPoint
{
    ScriptLanguage language;
    QRegularExpression function;
    QRegularExpression guard; ///< runs what follows it; without one, all lines outside functions run
    QString action;           ///< a regular expression for code that does something, besides calling functions
};

const EntryPoint entryPoints[] = {
    {ScriptLanguage::bash,
     QRegularExpression(uR"(^\s*(?:function\s+)?([\w-]+)\s*\(\))"_s, QRegularExpression::MultilineOption),
     {},
     uR"(\(|echo |exit )"_s},
    {ScriptLanguage::python, QRegularExpression(uR"(\bdef (\w+))"_s), QRegularExpression(u"if __name__"_s), uR"(\()"_s},
    {ScriptLanguage::ruby, QRegularExpression(uR"(\bdef (\w+))"_s),
     QRegularExpression(uR"(__FILE__ == \$0|\$0 == __FILE__)"_s), uR"(\(|puts |print |\w\.\w)"_s},
};

/// The lines of a Bash script that are outside all functions. A function ends only at a brace with the indentation of
/// its first line, because other braces may be in quotes.
QStringList outerLines(const QString& code)
{
    static const QRegularExpression head(uR"(^(\s*)(?:function\s+[^\s(]+|[^\s()=]+\s*\(\s*\)))"_s);
    static const QRegularExpression end(uR"(\}\s*(#.*)?$)"_s);
    QStringList lines;
    std::optional<QString> indentation; // the indentation of the function that the line is in
    for (const QString& line : code.split(u'\n')) {
        if (indentation) {
            if (line.startsWith(*indentation + u'}') || line.startsWith(*indentation + u')'))
                indentation.reset();
        } else if (const QRegularExpressionMatch function = head.match(line); !function.hasMatch()) {
            lines << line;
        } else if (!line.contains(end)) {
            indentation = function.captured(1);
        }
    }
    return lines;
}

QStringList executedLines(const QString& code, const EntryPoint& entry)
{
    const auto guard = entry.guard.match(code);
    QStringList lines = entry.guard.pattern().isEmpty() ? outerLines(code)
                        : guard.hasMatch()              ? code.sliced(guard.capturedStart()).split(u'\n').sliced(1)
                                                        : QStringList();
    lines.removeIf([](const QString& line) {
        const QString text = line.trimmed();
        return text.isEmpty() || text.startsWith(u'#') || text == u"end" || text.startsWith(u"import ");
    });
    return lines;
}

/// Why the script wouldn't do anything. Empty if it does something.
QString inactivityReason(const QString& code, const EntryPoint& entry)
{
    QStringList functions;
    for (const auto& match : entry.function.globalMatch(code))
        functions << match.captured(1);
    if (functions.isEmpty())
        return {};
    static const QRegularExpression mainWord(uR"(\bmain\b)"_s);
    if (functions.contains(u"main"_s) && code.count(mainWord) == 1)
        return u"Script defines main but never calls it"_s;

    const QRegularExpression action(entry.action + uR"(|\b(?:%1)\b)"_s.arg(functions.join(u'|')));
    const QStringList lines = executedLines(code, entry);
    const bool runs =
        lines.isEmpty() || std::ranges::any_of(lines, [&](const QString& line) { return line.contains(action); });
    return runs ? QString() : u"Script has functions but never calls them - likely incomplete"_s;
}
} // namespace

QString ScriptReplies::rejection(const QString& reply, ScriptLanguage language)
{
    const QString code = reply.trimmed();
    if (const qsizetype count = characterCount(code); count < 20)
        return u"Response too short to be valid code: %1 chars"_s.arg(count);
    if (const std::optional<ScriptLanguage> other = otherLanguage(code, language))
        return u"It is written in %1. Write it in %2."_s.arg(displayName(*other), displayName(language));
    if (std::ranges::none_of(ScriptWords::signs(language), [&](const QString& sign) { return code.contains(sign); }))
        return u"No recognizable %1 code found"_s.arg(displayName(language));
    if (const QString found = placeholder(code, language); !found.isEmpty())
        return u"%1 code contains stub pattern: %2"_s.arg(displayName(language), found);
    const auto entry = std::ranges::find(entryPoints, language, &EntryPoint::language);
    return entry == std::end(entryPoints) ? QString() : inactivityReason(code, *entry);
}
