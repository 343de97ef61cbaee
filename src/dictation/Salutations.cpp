#include "dictation/Salutations.h"

#include "base/text/Courtesies.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

QString withTypedSalutation(const QString& text)
{
    constexpr auto options = QRegularExpression::UseUnicodePropertiesOption;
    const QString name = uR"((?!I\b)(?:(?:Mr|Mrs|Ms|Dr|Prof)\.? |mister |\p{Lu}[\p{L}'’-]+ ){0,2}\p{Lu}[\p{L}'’-]+)"_s;
    static const QRegularExpression greeting(
        uR"(^((?i:dear|hi|hello|hey|good (?:morning|afternoon|evening))),? )"
        uR"((%1|all|both|colleagues|everybody|everyone|friends|neighbors|team|there)[.,]?$)"_s.arg(name),
        options);
    static const QRegularExpression closing(uR"(^((?i:%1))(?:[.,]?|,? (%2)\.?)$)"_s.arg(signOffs, name), options);
    if (const QRegularExpressionMatch found = greeting.match(text); found.hasMatch())
        return found.captured(1) + u' ' + found.captured(2) + u',';
    if (const QRegularExpressionMatch found = closing.match(text); found.hasMatch())
        return found.captured(1) + (found.hasCaptured(2) ? u",\n"_s + found.captured(2) : u","_s);
    return text;
}

bool isSignedClosing(const QString& text)
{
    static const QRegularExpression closing(uR"(^\s*\S+(?: \S+){0,3},(?:\n[^\n.?!]{1,40}){1,2}$)"_s);
    return text.contains(closing);
}
