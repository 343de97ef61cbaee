/*
 * Recognizes a request to write something by the words that the dictation starts with, after
 * courtesies are removed.
 */
#include "ai/prompts/TextRequest.h"

#include "base/text/Courtesies.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

bool asksForText(const QString& dictation)
{
    // "Thank you", "sag mir Bescheid", "make sure", and "write me when you're there" are addressed to the reader of the
    // text.
    static const QRegularExpression request(
        uR"(^(?:(?:answer|tell|ask|thank|invite|remind|e-?mail|message|antworte|sag|frag|réponds|responde|rispondi)\b)"
        uR"((?!\W(?:me|us|you|yourself|mir|mich|uns|moi|nous)\b)|make(?! sure\b)|turn (?:this|that|it|these) into\b|)"
        uR"((?:write|schreibe?|écri[st])\b(?!\W(?:me|us|mir|uns|moi|nous)(?:,| (?:when|if|once|wenn|sobald|quand|dès|si)\b))|)"
        uR"((?:draft|compose|create|generate|prepare|reply|respond|)"
        uR"(decline|accept|apologi[sz]e|suggest|say|list|summari[sz]e|translate|rewrite|rephrase|)"
        uR"(verfasse|formuliere|entwirf|écrivez|rédige[rz]?|escrib[ea]|)"
        uR"(redacta|scrivi|escreva|schrijf|napisz|napiš|напиши)\b))"_s,
        QRegularExpression::CaseInsensitiveOption | QRegularExpression::UseUnicodePropertiesOption);
    // The expression is anchored to the beginning, so a courtesy left there would hide the verb.
    return withoutCourtesies(dictation).contains(request);
}
