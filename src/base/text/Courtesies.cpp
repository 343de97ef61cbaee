#include "base/text/Courtesies.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

QString withoutCourtesies(const QString& text)
{
    static const QRegularExpression courtesies(
        uR"(^\W*(?:(?:(?:can|could|would|will) you|(?:I want|I need|I['’]d like|I would like) you to|go ahead and|)"
        uR"(please|kindly|just|now|then|so|okay|ok|hey|um|uh|)"
        uR"(bitte|(?:kannst|könntest|würdest) du|(?:können|könnten|würden) sie|peux-tu|pouvez-vous|pourrais-tu|pourriez-vous|)"
        uR"(puedes|podrías|por favor)\b\W*)*)"_s,
        QRegularExpression::CaseInsensitiveOption | QRegularExpression::UseUnicodePropertiesOption);
    return QString(text).remove(courtesies);
}
