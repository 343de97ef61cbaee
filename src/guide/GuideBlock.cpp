/*
 * Turns the text of a guide section into blocks, one line at a time. `parseLine` finds the kind by
 * the line's prefix and splits off a label where the kind has one; `parseGuideBlocks` then fills
 * in the user's keys.
 */
#include "guide/GuideBlock.h"

#include "base/Error.h"
#include "platform/KeyWatcher.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {
struct Mark
{
    QStringView prefix;
    GuideBlock::Kind kind;
    bool hasLabel = false;
};

using enum GuideBlock::Kind;

constexpr Mark marks[] = {
    {u"heading: ", heading},         {u"subheading: ", subheading}, {u"body: ", body},     {u"bullet: ", bullet},
    {u"shortcut: ", shortcut, true}, {u"command: ", command, true}, {u"tip: ", tip, true}, {u"code: ", code},
};

constexpr std::pair<QStringView, KeyWatcher::Chord> chords[] = {
    {u"{dictate}", KeyWatcher::Chord::dictate},
    {u"{type}", KeyWatcher::Chord::typeCommand},
    {u"{rewrite}", KeyWatcher::Chord::rewrite},
    {u"{history}", KeyWatcher::Chord::showHistory},
};

GuideBlock parseLine(const QString& line)
{
    // Prefixes are compared from the start of the line, so "subheading: " is never taken for
    // "heading: ", whatever the order of `marks`.
    const auto* mark =
        std::ranges::find_if(marks, [&](const Mark& candidate) { return line.startsWith(candidate.prefix); });
    if (mark == std::end(marks))
        throw Error(u"Unknown kind of line in the user guide: "_s + line);

    GuideBlock block{.kind = mark->kind, .text = line.sliced(mark->prefix.size())};
    if (mark->hasLabel) {
        // Split only at the first bar, because the text may be a shell command with bars of its own.
        block.label = block.text.section(u" | "_s, 0, 0);
        // "command: count | ls | wc" gives the label "count" and the text "ls | wc". Without a
        // bar, the text becomes empty here, and the check below throws.
        block.text = block.text.section(u" | "_s, 1);
    }
    if (block.text.trimmed().isEmpty() || (mark->hasLabel && block.label.trimmed().isEmpty()))
        throw Error(u"Missing text in a line of the user guide: "_s + line);
    return block;
}
} // namespace

QList<GuideBlock> parseGuideBlocks(const QString& file)
{
    QList<GuideBlock> blocks;
    for (const QString& line : file.split(u'\n', Qt::SkipEmptyParts)) {
        GuideBlock block = parseLine(line);
        // Keys are filled in after the split, so a key's name can't be mistaken for a separator.
        for (QString* text : {&block.label, &block.text}) {
            for (const auto& [name, chord] : chords)
                text->replace(name.toString(), KeyWatcher::shared().chordName(chord));
        }
        blocks << block;
    }
    return blocks;
}
