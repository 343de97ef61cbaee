#pragma once

#include <optional>
#include <QList>
#include <QString>

/// Keywords that a model uses in its reply to say what the user's words are meant to do. Only a model can tell in every
/// language.
enum class ReplyKeyword {
    question, ///< the user asks something about the selected text
    action,   ///< the user asks for something to be done with, or looked up in, their email, messages, or calendar
    request,  ///< the user asks for something else, but not for new text
    text,     ///< the user's words are the new text for the selection; the text follows this keyword
    change,   ///< the user wants selected text changed, but Quorin couldn't read it
};

/// The keyword that the model writes.
QStringView spelling(ReplyKeyword keyword);
/// The end of a prompt that explains these keywords to the model. Empty if the list is empty.
QString keywordInstructions(const QList<ReplyKeyword>& keywords);

/// Finds one of the keywords in a reply, even if the model formatted it or added something.
std::optional<ReplyKeyword> replyKeywordIn(const QString& reply, const QList<ReplyKeyword>& keywords);
/// How much of an unfinished answer can be shown: everything before a keyword at its end, or the beginning of one.
qsizetype sizeWithoutKeyword(QStringView answer);
/// Returns the text after `ReplyKeyword::text`. If the reply doesn't have that keyword, it's returned unchanged.
QString withoutKeyword(QString reply);
