#include "codegen/files/replies/CodeParser.h"

#include "ai/ReasoningBlocks.h"
#include "base/Log.h"
#include "codegen/files/replies/BareCode.h"
#include "codegen/files/replies/CodeParserFences.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
/// The prompts ask for files that begin like this.
const QRegularExpression fileStart(uR"(^(#!|#include|#import|import |-- ))"_s);

/// A file may also begin with a lowercase letter or a comment mark, in addition to what's recognized as code anywhere.
const QRegularExpression codeStart(uR"(^([a-z_<#@$/(\[{'"]|--))"_s);

/// Lines above a script's `#!` line that could pass for code: "bash", "# Heading". If a script writes another script,
/// the line above the inner `#!` doesn't match, because it contains more.
const QRegularExpression introduction(uR"(\A(?!#!)(.*\n)*?(\w*|Copy code|#.*|.*:)\n(?=#!))"_s);

/// The command that writes a script: "cat > greet.sh << 'EOF'".
const QRegularExpression writingCommand(uR"(\A(?:\$ )?cat .*<<-? *(['"]?)(\w+)\1.*\n(#![\s\S]*?)\n\2(\n[\s\S]*)?\z)"_s);

/// The comments above a `#!` line, such as the file's name. The `#!` line has to come first.
const QRegularExpression fileName(uR"(\A(?:[ \t]*\n|(?:#|//)(?!!).*\n)++(?=#!))"_s);

/// Models sometimes begin a class twice in a row, and then close it once too often.
QString withoutRepeatedClass(QString code)
{
    static const QRegularExpression repeated(uR"(^([ \t]*class \w.*)\n\1$)"_s, QRegularExpression::MultilineOption);
    if (!code.contains(repeated))
        return code;
    logLine(u"⚠️ [CodeParser] Removing duplicate class declaration"_s);
    code.replace(repeated, u"\\1"_s);
    for (auto surplus = code.count(u'}') - code.count(u'{'); surplus > 0 && code.endsWith(u"\n}"); --surplus)
        code.chop(2);
    return code;
}
} // namespace

QStringList CodeParser::candidates(const QString& reply, const QStringList& patterns, const QString& path)
{
    const QString answer = withoutReasoning(reply).trimmed();
    // If the model never closed its reasoning, the code may be part of the reasoning.
    QStringList lines = CodeParserFences::lines(answer.isEmpty() ? reply : answer);
    const auto fileIn = [&](const QString& code) {
        return BareCode::withoutSelfCall(code.trimmed().replace(writingCommand, u"\\3"_s), path);
    };
    QStringList found;
    if (!lines.first().contains(fileStart)) {
        for (const QStringList& block : CodeParserFences::blocks(lines, path))
            found << fileIn(block.join(u'\n').remove(fileName));
    }
    if (answer.isEmpty())
        return found;

    const auto beginsCode = [&](const QString& line) {
        return CodeParserFences::isFence(line) || line.trimmed().contains(codeStart) ||
               BareCode::isCodeLine(line.trimmed(), patterns);
    };
    lines.erase(lines.begin(), std::ranges::find_if(lines, beginsCode));
    BareCode::dropTrailingText(lines, patterns, path);
    const QString bare = fileIn(withoutRepeatedClass(lines.join(u'\n').remove(introduction)));
    // The fenced blocks after bare code only show how to use it.
    const auto isShorter = [&](const QString& block) { return block.count(u'\n') < bare.count(u'\n'); };
    if (std::ranges::all_of(found, isShorter))
        found.prepend(bare);
    return found;
}

QString CodeParser::cleanCodeResponse(const QString& reply, const QStringList& patterns, const QString& path)
{
    return candidates(reply, patterns, path).value(0);
}

QString CodeParser::cleanContinuation(const QString& reply, const QStringList& patterns, const QString& path)
{
    QStringList lines = CodeParserFences::lines(withoutReasoning(reply));
    if (const QList<QStringList> blocks = CodeParserFences::blocks(lines, path); !blocks.isEmpty())
        lines = blocks.first();
    else
        BareCode::dropTrailingText(lines, patterns, path);
    while (!lines.isEmpty() && lines.first().trimmed().isEmpty())
        lines.removeFirst();
    while (!lines.isEmpty() && lines.last().trimmed().isEmpty())
        lines.removeLast();
    return lines.join(u'\n');
}
