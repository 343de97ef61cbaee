#pragma once

#include <QString>

/// What a model was asked to write.
struct WritingRequest
{
    QString original;                ///< the user's words, which the model finishes, changes, or translates
    QString context = {};            ///< the user's other instructions, such as their own prompt
    bool appliesToSelection = false; ///< `context` is the selected text, and `original` may say what to do with it
    bool isCode = false;
    bool isRephrased = false; ///< the result must say the same thing, in the same language
    bool isCorrected = false; ///< the result must keep the user's words, except for mistakes
    bool isDocument = false;  ///< the result is a file of its own, such as a README: don't cut its end

    const QString& textToChange() const { return appliesToSelection ? context : original; }
};

struct ReplyText
{
    QString text = {};       ///< empty if the reply is only reasoning
    bool isDoubtful = false; ///< probably not what the user asked for, so ask them before using it: see `isUnusable`
};

/// Extracts the text from the reply, and trims it. No matter what they're told, models add reasoning, an introduction,
/// a remark, a subject, placeholders, quotation marks, a fence, or the prompt's tags. Anything that's also in the
/// user's own words stays. If code was asked for and the answer has one fence, only the code inside it is returned.
ReplyText textFromReply(const QString& reply, const WritingRequest& request);

/// The end of every prompt whose reply is pasted.
inline constexpr QStringView askForTextOnly =
    u"Your reply is pasted as it is: write a single version, no introduction, no comments, no quotation marks or code "
    u"fence around it.";
