/*
 * Builds the instruction around a dictated text by filling a template from the resources with the
 * text, the background and what the context says about tone, names and application. The kind of
 * format picks the template and the noun in it, and formality() settles how formal the result is,
 * which style() and signature() then build on. instructionFor() does the filling.
 * keepsDictatedWords() uses the same table and the same style, so both agree on which kinds are
 * prose. beginningOfInstruction() runs instructionFor() twice and keeps what the two results
 * share.
 */
#include "ai/prompts/Instruction.h"

#include "ai/prompts/TextRequest.h"
#include "base/EnumTable.h"
#include "base/text/Text.h"
#include "base/text/TextTemplate.h"
#include "config/Settings.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {
struct Wording
{
    // The name of a template in :/ai/prompts, without ".txt". Several kinds share "prose" and
    // differ only in the noun and in the flags that instructionFor() passes.
    QStringView file;
    /// What the prompt calls the finished text.
    QStringView noun = {};
};

constexpr auto wordings = enumTable<TextFormat::Kind, Wording>({
    {TextFormat::Kind::translation, {u"translation"}},
    {TextFormat::Kind::email, {u"prose", u"e-mail"}},
    {TextFormat::Kind::message, {u"prose", u"chat message"}},
    {TextFormat::Kind::slack, {u"prose", u"Slack message"}},
    {TextFormat::Kind::terminal, {u"terminal"}},
    {TextFormat::Kind::code, {u"code"}},
    {TextFormat::Kind::notes, {u"prose", u"note"}},
    {TextFormat::Kind::defaultFormat, {u"prose", u"text"}},
    {TextFormat::Kind::rawPrompt, {}},
});

/// How the prompt describes the tone.
constexpr auto toneInstructions = enumTable<ToneStyle, QStringView>({
    {ToneStyle::automatic, u""},
    {ToneStyle::formal, u"formal"},
    {ToneStyle::assertive, u"confident"},
    {ToneStyle::empathetic, u"empathetic"},
    {ToneStyle::concise, u"as short as possible"},
    {ToneStyle::detailed, u"written out in full sentences"},
    {ToneStyle::humorous, u"lightly humorous"},
});

/// Puts the text between tags that can't be closed from inside the text.
QString inTags(QString tag, const QString& text)
{
    // The added underscores must outnumber any run of them in the text. If the text has
    // "</dictation__>", its longest run is 2, so the tag becomes "dictation___", which that text
    // can't close. The check has no ">", so it also catches longer tags that merely begin the same
    // way.
    if (text.contains(u"</"_s + tag, Qt::CaseInsensitive))
        tag += QString(longestRepetition(text, u'_') + 1, u'_');
    // Filling both places in a single call keeps a "%1" or "%2" inside the text as it is.
    return u"<%1>\n%2\n</%1>"_s.arg(tag, text);
}

/// A tone that the user chose overrides the general level of formality.
FormalityLevel formality(const FormattingContext& context)
{
    // A missing "formalStyle" preference counts as false, so the level of the context applies.
    const bool isFormal =
        context.toneStyle == ToneStyle::formal || context.userPreferences.value(u"formalStyle"_s).toBool();
    return isFormal ? FormalityLevel::formal : context.formalityLevel;
}

/// The style to ask for, such as "formal and confident". Empty if the words can stay as casual as they were spoken.
QString style(const FormattingContext& context)
{
    // The words are collected first and tidied afterwards. An assertive tone in a formal context
    // gives "formal and confident". A formal tone gives "formal" twice, which becomes one. The
    // automatic tone adds an empty string, which has to go before the join, or the result would be
    // " and " with nothing on one side.
    QStringList style{toneInstructions[int(context.toneStyle)].toString()};
    if (formality(context) == FormalityLevel::formal)
        style.prepend(toneInstructions[int(ToneStyle::formal)].toString());
    style.removeAll({});
    style.removeDuplicates();
    return style.join(u" and "_s);
}

// Picks the name to sign with. If only one name is set, that one is used at every level, and if
// neither is, the result is empty. With both names, a fixed level picks one of them, and the
// automatic level leaves the choice to the model by naming both.
QString signature(FormalityLevel formality)
{
    const QString casual = Settings::shared().casualName();
    const QString formal = Settings::shared().formalName();
    if (formal.isEmpty() || (formality == FormalityLevel::casual && !casual.isEmpty()))
        return casual;
    if (casual.isEmpty() || formality == FormalityLevel::formal)
        return formal;
    return u"%1 or, in a formal e-mail, %2"_s.arg(casual, formal);
}
} // namespace

// The style also covers formality: a formal context makes it non-empty, so prose that has to
// become formal doesn't count as keeping its words.
bool keepsDictatedWords(const QString& dictation, const FormattingContext& context)
{
    const TextFormat::Kind kind = context.appType.kind;
    return kind != TextFormat::rawPrompt && wordings[kind].file == u"prose" && style(context).isEmpty() &&
           !asksForText(dictation);
}

QString instructionFor(const QString& text, const FormattingContext& context, const QString& background)
{
    // The background is ignored here. finishedPrompt() puts it before a `rawPrompt` itself.
    if (context.appType.kind == TextFormat::rawPrompt)
        return text;

    static constexpr auto formalityInstructions = enumTable<FormalityLevel, QStringView>({
        {FormalityLevel::formal, u"formal"},
        {FormalityLevel::casual, u"casual"},
        {FormalityLevel::automatic, u"fitting"},
    });
    const TextFormat::Kind kind = context.appType.kind;
    const FormalityLevel level = formality(context);
    // A Markdown file is prose even in a code editor, so it gets the prose template instead of the
    // one for code.
    const bool isMarkdown = kind == TextFormat::code && context.programmingLanguage == ProgrammingLanguage::markdown;
    const Wording wording = isMarkdown ? Wording{u"prose", u"Markdown text"} : wordings[kind];
    const QString selection = context.selectedCode.value_or(QString());
    return TextTemplate(u":/ai/prompts/%1.txt"_s.arg(wording.file))
        .fill({{u"background"_s, background},
               {u"dictation"_s, inTags(u"dictation"_s, text)},
               {u"original"_s, inTags(u"original"_s, text)},
               {u"selection"_s, selection.trimmed().isEmpty() ? QString() : inTags(u"selection"_s, selection)},
               {u"agreement"_s, keywordInstructions(context.replyKeywords)},
               {u"noun"_s, wording.noun.toString()},
               {u"mayNameText"_s, context.mayNameText},
               {u"isMail"_s, kind == TextFormat::email},
               {u"isMailRequested"_s, kind == TextFormat::email && selection.trimmed().isEmpty() && asksForText(text)},
               {u"isNote"_s, kind == TextFormat::notes},
               {u"isMarkdown"_s, isMarkdown},
               {u"manner"_s, formalityInstructions[int(level)].toString()},
               {u"signature"_s, signature(level)},
               {u"name"_s, signature(level == FormalityLevel::automatic ? FormalityLevel::casual : level)},
               {u"style"_s, style(context)},
               {u"application"_s, context.appName.simplified()},
               {u"file"_s, context.fileName.simplified()},
               {u"programmingLanguage"_s, displayName(context.programmingLanguage).toString()},
               {u"language"_s, context.detectedInputLanguage.value_or(QString())},
               {u"targetLanguage"_s, context.appType.targetLanguage.simplified()}})
        .append(context.followUp);
}

QString beginningOfInstruction(const FormattingContext& context)
{
    // One of these texts is a request, because an email that's asked for has another example.
    const QString one = instructionFor(u"Write a letter"_s, context, u"1"_s);
    // The two backgrounds differ in their first character, so the common part ends before the
    // background at the latest. For a `rawPrompt`, "Write a letter" and "No" differ at once, which
    // leaves an empty beginning.
    const QString other = instructionFor(u"No"_s, context, u"2"_s);
    return one.first(std::ranges::mismatch(one, other).in1 - one.begin());
}
