/*
 * Gets the text of the project's README, either as fixed text from the part's stack or from the
 * model. For the model, the prompts of a ladder are tried in turn, and the first reply that has a
 * heading outside its code blocks wins. If there's none, the ladder's placeholder is used. The
 * result is also stored in the run.
 */
#include "codegen/files/Readme.h"

#include "codegen/design/HiddenRecords.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;
using Origin = GeneratedFile::Origin;

namespace {
constexpr auto multiline = QRegularExpression::MultilineOption;
const QRegularExpression fence(uR"(^[ \t]*```([^`\n]*)$)"_s, multiline);
const QRegularExpression heading(uR"(^ {0,3}(#{1,6}[ \t]+\S|\S.*\n={3,}[ \t]*$))"_s, multiline);

/// Models like to put a fence around the whole document, with the document's own code blocks inside.
QString withoutOuterFence(const QString& text)
{
    QList<QRegularExpressionMatch> fences;
    for (const QRegularExpressionMatch& match : fence.globalMatch(text))
        fences << match;
    if (fences.isEmpty())
        return text;
    const QString tag = fences.first().captured(1).trimmed().toLower();
    const qsizetype begin = fences.first().capturedEnd();
    const qsizetype title = text.indexOf(heading);
    // If the title is above the first fence, or only after the second, the first fence belongs to
    // the document itself.
    const bool containsTitle = title > begin && (fences.size() == 1 || title < fences[1].capturedStart());
    if (!containsTitle || !(tag.isEmpty() || tag == u"markdown" || tag == u"md"))
        return text;
    // With 4 fences, the last one closes the outer one. With 3, it closes an inner block and the
    // outer fence was never closed, so the text runs to its end.
    const qsizetype end = fences.size() % 2 == 0 ? fences.last().capturedStart() : text.size();
    return text.sliced(begin, end - begin).trimmed();
}

/// The text from the first heading on, without the model's closing words. Empty if there's no heading. Pictures above
/// the heading are kept. A comment in a code block isn't a heading.
QString fromHeading(const QString& text)
{
    static const QRegularExpression picture(uR"(^ {0,3}(```|!\[|\[!|<))"_s, multiline);
    static const QRegularExpression lastWords(
        uR"(\n\s*\n(Let me know|I hope|Would you like|Feel free to (ask|let me))\b.*\s*\z)"_s);
    qsizetype begin = 0;
    bool isOutside = true;
    // The pieces are alternately outside and inside a code block. `split` drops the fences, so
    // `begin` tracks where each piece starts in `text`.
    for (const QString& piece : text.split(fence)) {
        if (const qsizetype title = isOutside ? piece.indexOf(heading) : -1; title >= 0)
            return text.sliced(text.first(begin + title).contains(picture) ? 0 : begin + title).remove(lastWords);
        const QRegularExpressionMatch next = fence.match(text, begin + piece.size());
        begin = next.capturedEnd();
        isOutside = !isOutside;
    }
    return {};
}

Task<GeneratedFile> generate(std::shared_ptr<GenerationRun> run, Ladder ladder)
{
    QString problem = u"The reply for README.md has no heading"_s;
    for (const QString& prompt : std::as_const(ladder.prompts)) {
        try {
            const QString reply = co_await askForText(run, run->service, prompt);
            // The outer fence has to go first, or `fromHeading` would take the document for a code
            // block and skip its title.
            if (const QString text = fromHeading(withoutOuterFence(reply)); !text.isEmpty())
                co_return {HiddenRecords::withNotice(text, *run->design)};
        } catch (const AIServiceError& error) {
            problem = error.message();
        }
    }
    run->log(u"⚠ The model didn't write a README.md (%1), so it has the standard text"_s.arg(problem));
    co_return {ladder.placeholder.value(), Origin::fixedText}; // not a placeholder, because nothing is missing
}
} // namespace

Task<GeneratedFile> generateReadme(std::shared_ptr<GenerationRun> run, std::shared_ptr<const ProjectPart> part)
{
    const FileSource source = part->stack->source(projectReadme(), *part);
    const auto* fixedText = std::get_if<FixedText>(&source);
    GeneratedFile readme{fixedText ? fixedText->text : QString(), Origin::fixedText};
    // A source without fixed text has to hold a `Ladder`, or `std::get` throws.
    if (!fixedText)
        readme = co_await generate(run, std::get<Ladder>(source));
    run->readme = readme.text;
    co_return readme;
}
