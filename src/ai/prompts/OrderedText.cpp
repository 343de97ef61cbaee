/*
 * Recognizes an order by the verb that the dictation starts with, once courtesies are removed, in
 * several European languages.
 */
#include "ai/prompts/OrderedText.h"

#include "base/text/Courtesies.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

bool ordersText(const QString& dictation)
{
    // "Thank you", "remind me" and "make sure" speak to whoever reads the text.
    static const QRegularExpression order(
        uR"(^(?:(?:answer|tell|ask|thank|invite|remind|e-?mail|message)(?! (?:me|us|you|yourself)\b)|make(?! sure\b)|)"
        uR"(write|draft|compose|create|generate|prepare|reply|respond|)"
        uR"(decline|accept|apologi[sz]e|suggest|say|list|summari[sz]e|translate|rewrite|rephrase|)"
        uR"(schreibe?|verfasse|formuliere|entwirf|antworte|sag|frag|écri[st]|écrivez|rédige[rz]?|réponds|escrib[ea]|)"
        uR"(redacta|responde|scrivi|rispondi|escreva|schrijf|napisz|napiš|напиши)\b)"_s,
        QRegularExpression::CaseInsensitiveOption | QRegularExpression::UseUnicodePropertiesOption);
    return withoutCourtesies(dictation).contains(order);
}
