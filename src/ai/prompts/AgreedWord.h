#pragma once

#include <optional>
#include <QList>
#include <QString>

/// What a model replies to tell what the user's words are for. Only it can tell that in every language.
enum class AgreedWord {
    question, ///< they ask about the selected text
    order,    ///< they want something done with the user's mail, messages or calendar, or told from there
    request,  ///< they want something else than a text
    text,     ///< they are what shall stand in place of the selection; it follows this word
};

/// As a model writes it.
QStringView spelling(AgreedWord word);
/// Agrees upon these words, at the end of a prompt; empty without any.
QString agreementOn(const QList<AgreedWord>& words);

/// Finds one of them in a reply, however the model has dressed it up.
std::optional<AgreedWord> agreedWordIn(const QString& reply, const QList<AgreedWord>& words);
/// How much of a growing answer can be shown: not the agreed word at its end, nor what may become one.
qsizetype sizeWithoutAgreedWord(QStringView answer);
/// The text that follows `AgreedWord::text`; a reply without that word is returned as it is.
QString withoutAgreedWord(QString reply);
