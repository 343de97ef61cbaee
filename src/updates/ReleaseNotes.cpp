/*
 * Turns release notes into blocks, one for each line that isn't blank. Both entry points share
 * `blocksOf` and differ in their heading tables and in how they clean the text: `forPage` before
 * splitting it, `forAlert` afterwards.
 */
#include "updates/ReleaseNotes.h"

#include "base/text/Text.h"

#include <span>

using namespace Qt::StringLiterals;

namespace {

/// Laying out more would freeze the window.
constexpr qsizetype maxNotesLength = 20'000;

struct Heading
{
    QStringView prefix;
    int level;
};

// Each prefix ends in a space, so a line matches at most one of them: "### Fixes" doesn't start
// with "# ".
constexpr Heading alertHeadings[] = {{u"### ", 4}, {u"## ", 3}, {u"# ", 2}};
constexpr Heading pageHeadings[] = {{u"## ", 2}};

MarkdownBlock blockOf(const QString& line, std::span<const Heading> headings)
{
    using enum MarkdownBlock::Kind;
    const auto from = [&line](qsizetype start) { return StyledText{{.text = line.sliced(start)}}; };
    for (const auto& [prefix, level] : headings) {
        if (line.startsWith(prefix))
            return {.kind = heading, .text = from(prefix.size()), .headingLevel = level};
    }
    if (line.startsWith(u"- ") || line.startsWith(u"* "))
        return {.kind = listItem, .text = from(2), .listDepth = 1, .marker = u"•"_s};
    return {.text = from(0)};
}

// The lines are trimmed first, so indented bullets count as bullets, and a lone "- " becomes "-",
// which is plain text.
QList<MarkdownBlock> blocksOf(const QString& notes, std::span<const Heading> headings)
{
    QList<MarkdownBlock> blocks;
    for (const QString& line : boundedText(notes, maxNotesLength).split(u'\n')) {
        if (const QString trimmed = line.trimmed(); !trimmed.isEmpty())
            blocks << blockOf(trimmed, headings);
    }
    return blocks;
}

} // namespace

QList<MarkdownBlock> ReleaseNotes::forAlert(const QString& notes)
{
    QList<MarkdownBlock> blocks = blocksOf(notes, alertHeadings);
    // `blockOf` gives each block exactly one piece of text, so `first` finds it.
    for (MarkdownBlock& block : blocks)
        block.text.first().text.remove(u"**"_s);
    return blocks;
}

QList<MarkdownBlock> ReleaseNotes::forPage(const QString& notes)
{
    return blocksOf(QString(notes).replace(u"\\n"_s, u"\n"_s), pageHeadings);
}
