#pragma once

#include <QString>

/// What a model was asked to write.
struct TextOrder
{
    QString original;             ///< the user's words that it finishes, changes or translates
    QString order = {};           ///< what else the user gave it, such as their own prompt
    bool isOverSelection = false; ///< the order is a selection, and the original may say what to do with it
    bool isCode = false;
    bool isRephrased = false; ///< it is to say the same, in its language
    bool isCorrected = false; ///< and in the same words
    bool isDocument = false;  ///< a file of its own, such as a README: its end is taken as it is

    const QString& changed() const { return isOverSelection ? order : original; }
};

struct ReplyText
{
    QString text = {};      ///< empty when there is none
    bool isRefused = false; ///< it `isUnusable`, as far as rules can tell: only the user may put it anywhere
};

/// The text alone, trimmed. Models write around it whatever they are told: reasoning, an introduction, a remark, a
/// subject, placeholders, quotation marks, a fence, the prompt's tags. What the user's own words hold as well stays. An
/// answer of code with one fence is what that fence holds.
ReplyText textOfReply(const QString& reply, const TextOrder& asked);

/// Ends a prompt whose reply is pasted.
inline constexpr QStringView askForTextAlone =
    u"Your reply is pasted as it is: write a single version, no introduction, no comments, no quotation marks or code "
    u"fence around it.";
