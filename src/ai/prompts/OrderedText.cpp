#include "ai/prompts/OrderedText.h"

#include "base/text/Courtesies.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

bool ordersText(const QString& dictation)
{
    static const QRegularExpression order(
        uR"(^(?:write|draft|compose|create|make|generate|prepare|reply|answer|respond|tell|ask|thank|invite|remind|)"
        uR"(decline|accept|apologi[sz]e|suggest|say|e-?mail|message|list|summari[sz]e|translate|rewrite|rephrase|)"
        uR"(schreibe?|verfasse|formuliere|entwirf|antworte|sag|frag|écri[st]|écrivez|rédige[rz]?|réponds|escrib[ea]|)"
        uR"(redacta|responde|scrivi|rispondi|escreva|schrijf|napisz|napiš|напиши)\b)"_s,
        QRegularExpression::CaseInsensitiveOption | QRegularExpression::UseUnicodePropertiesOption);
    return withoutCourtesies(dictation).contains(order);
}
