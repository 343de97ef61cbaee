/*
 * Lets a model write a file in steps: it asks for a skeleton, then for the code of each marker in
 * it, and puts the answers in place. A skeleton that doesn't keep to the expected form is replaced
 * by the one from the prompt, so that the operations can still be requested. A reply that is
 * already a whole file skips these steps. Either way, the text has to pass `accepted` at the end.
 * If nothing is returned, `generateSingleFile` goes on with the ladder's prompts.
 */
#include "codegen/files/DecomposedGeneration.h"

#include "base/Log.h"
#include "base/text/Text.h"
#include "codegen/CodeGenerationError.h"
#include "codegen/files/replies/CodeParser.h"
#include "codegen/files/replies/Continuation.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
// Only matches names made of ASCII letters, digits and underscores, so gaps need such names to be
// counted.
const QRegularExpression anyMarker(Decomposition::markerOf(uR"(\w+)"_s));

// Matches the whole line, with its indentation, a leading `//` and whatever follows the marker,
// but not the line break. A marker after other code on its line isn't found.
QRegularExpressionMatch lineOf(const Gap& gap, const QString& text)
{
    return QRegularExpression(uR"(^[ \t]*(//[ \t]*)?%1.*)"_s.arg(gap.marker), QRegularExpression::MultilineOption)
        .match(text);
}

/// Whether the operations fit into the model's skeleton. It has to be a single file with our markers in order, each
/// once, on a line of its own, and outside all braces. A marker may be missing only if its gap has a `defaultCode`.
bool isFaithful(const QString& text, const Decomposition& pieces)
{
    qsizetype foundMarkers = 0;
    // A required marker that is missing has the position -1, which fails the comparison below,
    // while a marker at the very start, at 0, passes.
    qsizetype previous = -1;
    for (const Gap& gap : pieces.skeleton.gaps) {
        const qsizetype position = lineOf(gap, text).capturedStart();
        if (position < 0 && !gap.defaultCode.isEmpty())
            continue;
        if (position <= previous || text.first(position).count(u'{') != text.first(position).count(u'}'))
            return false;
        previous = position;
        ++foundMarkers;
    }
    // Counting every marker reveals duplicates, unknown names and markers in the middle of a line.
    // If two gaps are found but the first marker appears twice, 2 is compared with 3.
    qsizetype markers = 0;
    for (auto matches = anyMarker.globalMatch(text); matches.hasNext(); matches.next())
        ++markers;
    return foundMarkers == markers && CodeParser::isCodeComplete(text) &&
           text.count(pieces.completeFileMarker) <= pieces.skeleton.text.count(pieces.completeFileMarker);
}

QString codeIn(const FileRequest& file, const AIReply& reply)
{
    return CodeParser::cleanCodeResponse(reply.text, file.stack->traits().codePatterns, file.planned.path);
}

/// Asks for the code of one gap. Returns nothing if the model doesn't provide it.
Task<std::optional<QString>> askForOperation(FileRequest file, Decomposition pieces, Gap gap)
{
    const QString remedy = gap.defaultCode.isEmpty() ? QString() : u", using fallback"_s;
    file.log(pieces.texts.operation.arg(gap.name));
    try {
        const AIReply reply = co_await askModel(file.run, file.service, gap.prompt);
        const QString code = codeIn(file, reply);
        // An operation that brings a marker along would leave one in the finished file.
        if (!reply.isCutOff && !code.contains(anyMarker)) {
            if (const std::optional<QString> accepted = pieces.acceptOperation(gap, code))
                co_return accepted;
        }
        if (!remedy.isEmpty()) {
            logLine(u"⚠️ [CodeGen] %1 failed validation, using fallback template"_s.arg(gap.name));
            file.log(u"  ⚠ %1 truncated%2"_s.arg(gap.name, remedy));
            co_return std::nullopt;
        }
    } catch (const Error& error) {
        rethrowIfFatal(error);
    }
    logLine(u"⚠️ [CodeGen] Failed to generate "_s + gap.name + remedy);
    file.log(u"  ⚠ Failed to generate "_s + gap.name + remedy);
    co_return std::nullopt;
}

/// Asks for the operations and inserts them. Returns nothing if a marker is left over.
Task<std::optional<QString>> fillGaps(FileRequest file, Decomposition pieces, QString text)
{
    QStringList fallbacks, markersLeft;
    for (const Gap& gap : std::as_const(pieces.skeleton.gaps)) {
        if (file.run->stop.stop_requested())
            throw CodeGenerationError::cancelled();
        // Searched again for each gap, because the code inserted before has shifted the positions.
        const QRegularExpressionMatch line = lineOf(gap, text);
        if (!line.hasMatch())
            continue;
        const std::optional<QString> answer = co_await askForOperation(file, pieces, gap);
        const QString code = answer.value_or(gap.defaultCode);
        // Without this code the file is lost, but the other gaps are still tried, so the log names
        // all markers that are left.
        if (code.isEmpty()) {
            markersLeft << gap.marker;
            continue;
        }
        if (!answer)
            fallbacks << gap.name;
        text.replace(line.capturedStart(), line.capturedLength(), code);
        logLine(u"📝 [CodeGen] Added %1 implementation (%2 chars)"_s.arg(gap.name).arg(characterCount(code)) +
                (answer ? QString() : u" [fallback]"_s));
    }
    if (!fallbacks.isEmpty())
        file.log(u"  ⚠ Used fallbacks for: "_s + fallbacks.join(u", "));
    for (const QString& marker : std::as_const(markersLeft)) {
        logLine(u"⚠️ [CodeGen] WARNING: Marker still present after assembly: "_s + marker);
        file.log(u"  ⚠ Marker not replaced: "_s + marker);
    }
    co_return markersLeft.isEmpty() ? std::optional(text) : std::nullopt;
}

std::optional<QString> accepted(const FileRequest& file, const Decomposition& pieces, const QString& text)
{
    if (!text.contains(pieces.completeFileMarker) || !CodeParser::isCodeComplete(text))
        return {};
    return file.stack->accept(file.planned, text, file.replacedText);
}
} // namespace

Task<std::optional<QString>> generateDecomposedBackendFile(FileRequest file, Decomposition pieces)
{
    logLine(u"📝 [CodeGen] Decomposed generation for %1: %2"_s.arg(pieces.description, file.planned.path));
    for (const QString& line : std::as_const(pieces.texts.beginning))
        file.log(line);
    const AIReply reply = co_await askModel(file.run, file.service, pieces.prompt);
    QString text = codeIn(file, reply);
    if (!CodeParser::isValidCodeResponse(text))
        co_return std::nullopt;

    // Complete the skeleton before adding anything, or the operations would end up inside an open function.
    if (!text.contains(anyMarker) && !CodeParser::isCodeComplete(text) && !pieces.texts.completing.isEmpty()) {
        file.log(pieces.texts.completing);
        const std::optional<QString> completeText = co_await requestCodeCompletion(file, reply, text, pieces.prompt);
        if (!completeText)
            co_return std::nullopt;
        text = *completeText;
    }
    if (text.contains(anyMarker)) {
        // A reply with markers whose code is incomplete ends here, too, because only replies
        // without markers are continued above. The reply is dropped, but the operations are still
        // requested.
        if (!isFaithful(text, pieces))
            text = pieces.skeleton.text;
    } else if (const qsizetype files = text.count(pieces.completeFileMarker); files > 1) {
        co_return std::nullopt;
    } else if (files == 1) {
        logLine(u"📝 [CodeGen] Model generated complete %1, using directly"_s.arg(pieces.description));
        file.log(pieces.texts.whole);
        co_return accepted(file, pieces, text);
    }

    // A text with neither a marker nor `completeFileMarker` also gets here. No gap is found in it,
    // so no operation is requested, and `complete` and `accepted` decide.
    std::optional<QString> assembled = co_await fillGaps(file, pieces, text);
    // `complete` has to run first, because `accepted` requires `completeFileMarker`, which a
    // skeleton may lack.
    if (assembled)
        assembled = pieces.complete(*assembled);
    if (assembled)
        assembled = accepted(file, pieces, *assembled);
    if (assembled) {
        // Needs a description that isn't empty: "route file" becomes "Route file".
        const QString kind = pieces.description.first(1).toUpper() + pieces.description.sliced(1);
        logLine(u"📄 [CodeGen] %1 assembled: %2 lines, %3 chars"_s.arg(kind)
                    .arg(assembled->count(u'\n') + 1)
                    .arg(characterCount(*assembled)));
        file.log(pieces.texts.assembled);
    }
    co_return assembled;
}
