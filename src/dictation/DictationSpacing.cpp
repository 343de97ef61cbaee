#include "dictation/DictationSpacing.h"

#include "ai/prompts/TextRequest.h"
#include "base/text/LetterWithoutSpaces.h"
#include "base/text/Words.h"
#include "dictation/Dictation.h"
#include "dictation/requests/SpokenLanguages.h"
#include "dictation/Salutations.h"
#include "dictation/TargetContext.h"
#include "platform/KeyWatcher.h"
#include "platform/KnownApplications.h"
#include "platform/KnownPages.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
/// What separates the transcript's finished text from a word before it.
QString separatorAfterWord(const QString& text, const Transcript& transcript)
{
    // A list starts on a new line, like its other items.
    static const QRegularExpression list(uR"(^(- |\d+\. ).*\n(?1))"_s);
    if (text.contains(list))
        return u"\n"_s;
    // "Section on how to report a bug" begins with a heading.
    const bool isRequested = transcript.source == Transcript::Source::typed || asksForText(transcript.text);
    if (isRequested && text.contains(u'\n'))
        return u"\n\n"_s;
    // Punctuation doesn't need a space before it, and some languages don't put spaces between words.
    static const QRegularExpression noSpaceNeeded(uR"(^(?:[\s.,;:!?…)]|\P{L}*%1))"_s.arg(letterWithoutSpaces),
                                                  QRegularExpression::UseUnicodePropertiesOption);
    return text.contains(noSpaceNeeded) ? QString() : u" "_s;
}

/// The text as part of a sentence: "the bus didn't come." Some words keep their capital letter, such as "I", "PDF", and
/// "Monday". Names of people should, too, but nobody knows them all. So typed text stays as it is, and so do other
/// languages, where more words begin with a capital letter.
QString withoutCapital(QString text, const Transcript& transcript)
{
    if (transcript.source == Transcript::Source::typed || !Dictation::spokenLanguage().startsWith("en"_L1))
        return text;
    static const QRegularExpression capital(
        uR"(^(?:[B-Z]|\w+[\p{Lu}\d]\w*|(?:Mon|Tues|Wednes|Thurs|Fri|Satur|Sun)day|January|February|March|April|)"
        uR"(May(?! \p{Ll})|June|July|August|September|October|November|December|Mr|Mrs|Ms|Dr)\b)"_s, // "it may rain"
        QRegularExpression::UseUnicodePropertiesOption);
    if (!text.isEmpty() && !text.contains(capital) && !mentionsLanguage(text.section(u' ', 0, 0)))
        text.front() = text.front().toLower();
    return text;
}

/// The text as it follows what the user has typed, or what was pasted there.
QString followingTyped(const TextEnd& typed, const QString& text, const Transcript& transcript)
{
    const bool isRest = typed.isWithinSentence() && !text.contains(u'\n'); // several paragraphs are a text of their own
    const QString rest = isRest ? withoutCapital(text, transcript) : text;
    return typed.needsSpace() ? separatorAfterWord(rest, transcript) + rest : rest;
}

/// "- milk\n- bread" ends with an item that isn't a sentence, so the next one doesn't belong to it.
bool endsWithShortItem(const QString& text)
{
    static const QRegularExpression items(uR"((?:^|\n)(- |\d+\. ).*\n(?1).*[\p{L}\p{N})]$)"_s,
                                          QRegularExpression::UseUnicodePropertiesOption);
    return text.contains(items);
}

/// What separates this text from the last one.
QString separatorAfter(const QString& last, const QString& text, const Transcript& transcript, bool isForLetter)
{
    if (!needsSpaceAfter(last) || text.startsWith(u'\n')) // the user may have said "new paragraph"
        return {};
    // A name belongs directly below the closing, and everything else that isn't a sentence into a new paragraph, such
    // as "Best regards\nTim".
    static const QRegularExpression lines(uR"(^[^\n.,?!。]{1,40}(?:\n[^\n]{1,40}){0,2}$)"_s);
    static const QRegularExpression sentenceEnd(uR"([.!?。]$)"_s);
    const bool goesOn = text.isEmpty() || text.front().isLower() || text.front().isPunct();
    if (endsWithSalutation(last, isForLetter))
        return text.contains(lines) ? u"\n"_s : u"\n\n"_s;
    if (endsWithSalutation(text, isForLetter) ||
        (isForLetter && !goesOn && last.contains(sentenceEnd) && text.contains(lines)))
        return u"\n\n"_s;
    if (!goesOn && endsWithShortItem(last))
        return last.contains(u"\n\n"_s) ? u"\n\n"_s : u"\n"_s;
    return separatorAfterWord(text, transcript);
}
} // namespace

DictationSpacing& DictationSpacing::shared()
{
    static auto* const instance = new DictationSpacing;
    return *instance;
}

void DictationSpacing::notePaste(const QString& text, const Application& target, TimePoint before)
{
    Paste& last = m_lastPastes[target.window];
    const bool hasGreeting =
        text.section(u'\n', 0, 0).endsWith(u',') || KeyWatcher::shared().textBefore(target).isBehindComma();
    // "However," in the middle of a text isn't a greeting.
    const bool isLetter = last.isLetter || (hasGreeting && !isAfterLastPaste(target));
    last = {text, target.processId, Workspace::shared().windowTitle(target), before, isLetter};
}

void DictationSpacing::noteUnpasted(const QString& text, const Transcript& transcript)
{
    const Application target = transcript.target.value_or(Application());
    notePaste(text, target, lastPasteIn(target.window));
    m_lastPastes[target.window].page = transcript.page; // the user may have opened another one
}

std::optional<QString> DictationSpacing::textBefore(const Application& application) const
{
    const Paste last = m_lastPastes.value(application.window);
    const bool isKnown = application.window != 0 && last.processId == application.processId &&
                         KeyWatcher::shared().lastInputIn(application) <= last.moment;
    return isKnown ? std::optional(last.text) : std::nullopt;
}

bool DictationSpacing::isWithinText(const Transcript& transcript) const
{
    const Application target = transcript.target.value_or(Application());
    const Paste last = m_lastPastes.value(target.window);
    const bool isSamePage = !isBrowser(target) || pageName(last.page) == pageName(transcript.page);
    return (target.window != 0 && !last.text.isEmpty() && last.processId == target.processId && isSamePage) ||
           KeyWatcher::shared().textBefore(target).isBehindComma();
}

QString DictationSpacing::following(const QString& text, const Transcript& transcript,
                                    const FormattingContext& context) const
{
    const bool isReplacement = !transcript.selection.isEmpty() || transcript.selection.kind == Selection::Kind::cells;
    if (isReplacement || context.appType.kind == TextFormat::terminal)
        return text;
    const Application target = transcript.target.value_or(Application());
    const std::optional<QString> dictated = textBefore(target);
    if (isCode(context))
        return dictated ? u'\n' + text : text;
    if (dictated)
        return followingText(*dictated, text, transcript);
    return followingTyped(KeyWatcher::shared().textBefore(target), text, transcript);
}

QString DictationSpacing::followingAtRequest(const QString& text, const Transcript& transcript) const
{
    const Application target = transcript.target.value_or(Application());
    if (!transcript.selection.isEmpty() || isCode(target))
        return text;
    // An earlier sentence may have arrived since then.
    return lastPasteIn(target.window) > transcript.since
               ? followingText(m_lastPastes.value(target.window).text, text, transcript)
               : followingTyped(transcript.textBefore, text, transcript);
}

QString DictationSpacing::followingText(const QString& before, const QString& text, const Transcript& transcript) const
{
    const Application target = transcript.target.value_or(Application());
    const ApplicationKind kind = kindOfTarget(target);
    const bool isLetter = m_lastPastes.value(target.window).isLetter && !hasConversations(kind);
    return separatorAfter(before, text, transcript, isLetter || kind == ApplicationKind::mail) + text;
}

QString DictationSpacing::followingCommand(const QString& command, const Application& terminal) const
{
    const std::optional<QString> before = textBefore(terminal);
    if (!before)
        return command;
    return (before->endsWith(u'&') ? u" "_s : u"; "_s) + command; // & also ends a command
}

QString DictationSpacing::replacing(const QString& text, const Transcript& transcript)
{
    static const QRegularExpression smallLetter(uR"(\A\s*\p{Ll})"_s);
    static const QRegularExpression sentenceEnd(uR"([.!?…]\s*\z)"_s);
    static const QRegularExpression onlyPeriod(uR"(\A[^.!?\n]+\K\.\z)"_s);
    if (!haveSameWords(text, transcript.text)) // the user may have asked for a capital letter
        return text;
    const QString& selected = transcript.selection.text;
    QString fitting = selected.contains(smallLetter) ? withoutCapital(text, transcript) : text;
    return selected.contains(sentenceEnd) ? fitting : fitting.remove(onlyPeriod);
}
