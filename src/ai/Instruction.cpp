/*
 * Picks an instruction by the format of the request and puts the text behind it, between dictation
 * tags.
 */
#include "ai/Instruction.h"

using namespace Qt::StringLiterals;

QString instructionFor(const QString& text, const FormattingContext& context)
{
    if (context.appType.kind == TextFormat::rawPrompt)
        return text;
    const QString task = context.appType.kind == TextFormat::translation
                             ? u"Translate the text into %1."_s.arg(context.appType.targetLanguage)
                             : u"Write down the dictated text, with correct punctuation and without fillers."_s;
    // Joined with `+`, so a "%1" in the user's text stays as it is.
    return task + u" Reply with the finished text only.\n\n<dictation>\n"_s + text + u"\n</dictation>"_s;
}
