/*
 * Splits a model's reply into an explanation and, if the question asked for a change, the changed
 * code. isCodeRequest() judges the question by its words, and its result is passed to
 * extractCodeAndExplanation(). That function finds the fenced blocks, takes out the largest and
 * joins the text around it.
 */
#include "chat/explanation/ExplanationAnswer.h"

#include "ai/ReasoningBlocks.h"
#include "base/text/Text.h"
#include "ui/markdown/parsing/MarkdownLine.h"

#include <algorithm>
#include <QCoreApplication>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {

/// How to recognize code that a model wrote without a fence.
constexpr QStringView codeStartPrefixes[] = {
    u"func ",  u"class ",  u"struct ", u"enum ",   u"import ",  u"let ",       u"var ",      u"//",
    u"/*",     u"def ",    u"async ",  u"public ", u"private ", u"protected ", u"if ",       u"for ",
    u"while ", u"switch ", u"guard ",  u"return ", u"@",        u"extension ", u"protocol ", u"typealias ",
};

// Both positions include the fences, so that cutting from start to end leaves no marks in the
// explanation.
struct FencedCode
{
    qsizetype start = 0; ///< where the opening fence begins in the answer
    qsizetype end = 0;   ///< the position after the closing fence
    QString code;
};

/// If a block isn't closed, it continues to the end of the answer.
QList<FencedCode> codeBlocksOf(QStringView answer)
{
    QList<FencedCode> blocks;
    MarkdownLine::Fence fence;
    for (const QStringView line : answer.tokenize(u'\n')) {
        // Each line is a view into the answer, so the distance between the pointers is its
        // position.
        const qsizetype position = line.data() - answer.data();
        const qsizetype indentation = MarkdownLine::indentation(line);
        const qsizetype marks = MarkdownLine::countLeading(line.sliced(indentation), fence.mark);
        if (!fence) {
            if ((fence = MarkdownLine::fenceOf(line)))
                blocks.append({position + fence.start, answer.size(), {}});
        } else if (marks >= fence.length) {
            blocks.last().end = position + indentation + marks;
            fence = {};
        } else {
            // Removes only as much indentation as the opening fence has. If that's 2, a line
            // indented by 4 keeps 2, and a line indented by 1 loses just that.
            blocks.last().code.append(line.sliced(std::min(indentation, fence.start))).append(u'\n');
        }
    }
    for (FencedCode& block : blocks)
        block.code = withoutOuterBlankLines(block.code);
    // An empty block can't be the changed code. Its fences stay in the explanation.
    blocks.removeIf([](const FencedCode& block) { return block.code.isEmpty(); });
    return blocks;
}

} // namespace

// One match anywhere in the question is enough, in upper or lower case. Endings are allowed, so
// "renamed" and "fixing" count, too.
bool isCodeRequest(const QString& question)
{
    // Only match whole words: "suffix", "address", and "padding" don't ask for anything.
    static const QRegularExpression changes(
        uR"(\b(?:(?:re)?write|refactor|rename|change|modify|convert|transform|update|fix|improve|optimi[sz]e|add|remove))"
        uR"((?:s|e?d|ing)?\b|\b(?:show me|give me the code)\b)"_s,
        QRegularExpression::CaseInsensitiveOption | QRegularExpression::UseUnicodePropertiesOption);
    return question.contains(changes);
}

ExplanationAnswer extractCodeAndExplanation(const QString& reply, bool isCodeRequest, bool isProse)
{
    const QString answer = withoutReasoning(reply).trimmed();
    if (answer.isEmpty())
        return {.explanation = qtTrId("explanation.incomplete")};
    if (!isCodeRequest)
        return {answer};
    const QString notice = isProse ? qtTrId("explanation.hereIsTheText") : qtTrId("explanation.hereIsTheCode");

    const QList<FencedCode> blocks = codeBlocksOf(answer);
    if (blocks.isEmpty()) {
        // This test is skipped for prose, because a revised text may well begin with "if " or "for
        // ".
        if (!isProse &&
            std::ranges::any_of(codeStartPrefixes, [&](QStringView prefix) { return answer.startsWith(prefix); }))
            return {notice, answer};
        return {answer};
    }
    // If several blocks are equally large, this is the first of them.
    const FencedCode& largest =
        *std::ranges::max_element(blocks, {}, [](const FencedCode& block) { return characterCount(block.code); });
    // For "Here:", a block and "Done.", the explanation becomes "Here:" and "Done." with a blank
    // line between them.
    const QString rest =
        (answer.first(largest.start).trimmed() + u"\n\n"_s + withoutOuterBlankLines(answer.sliced(largest.end)))
            .trimmed();
    // If the reply was nothing but the block, the notice keeps the explanation from being empty.
    return {rest.isEmpty() ? notice : rest, largest.code};
}
