#pragma once

#include <optional>
#include <QList>
#include <QString>

/// What a model replies in place of a text when the user's words ask for none. Only it can tell that in every language.
enum class AgreedWord {
    question, ///< they ask about the selected text
    order,    ///< they want something done with the user's mail, messages or calendar
};

/// Agrees upon these words, at the end of a prompt; empty without any.
QString agreementOn(const QList<AgreedWord>& words);

/// Finds one of them in a reply, however the model has dressed it up.
std::optional<AgreedWord> agreedWordIn(const QString& reply, const QList<AgreedWord>& words);
