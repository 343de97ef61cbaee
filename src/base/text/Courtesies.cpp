/*
 * Matches the polite beginnings of a request in several languages. `addressesAssistant` needs a
 * greeting before the name or a comma after it, whereas `withoutCourtesies` also accepts the bare
 * name. Both look only at the beginning of the text.
 */
#include "base/text/Courtesies.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
/// Also matches what speech recognition makes of the name: "Quarren", "Quar in", "Quarrying", "Corrin", "Coring".
constexpr QStringView name = u"(?:qu[ao]|co)rr?(?:[ -]?[ei]|y[ei]?)ng?";
constexpr QStringView greetings = u"hey|hi|hello|ok|okay|hallo|hola|salut|ciao";
constexpr auto options = QRegularExpression::CaseInsensitiveOption | QRegularExpression::UseUnicodePropertiesOption;
} // namespace

bool addressesAssistant(const QString& text)
{
    // Doesn't match "Quorin is an app".
    static const QRegularExpression addressToAssistant(uR"(^\W*(?:(?:%1)\b\W*%2\b|%2\s*,))"_s.arg(greetings, name),
                                                       options);
    return text.contains(addressToAssistant);
}

QString withoutCourtesies(const QString& text)
{
    // The group repeats, so "Hey Quorin, could you please open it" becomes "open it". The `\b`
    // keeps "so" from being cut off "sort".
    static const QRegularExpression courtesies(
        uR"(^\W*(?:(?:(?:(?:%1)\b\W*)?%2\b|(?:can|could|would|will) you|(?:I want|I need|I['’]d like|I would like) you to|go ahead and|)"
        uR"(please|kindly|just|now|then|so|okay|ok|hey|um|uh|)"
        uR"(bitte|(?:kannst|könntest|würdest) du|(?:können|könnten|würden) sie|peux-tu|pouvez-vous|pourrais-tu|pourriez-vous|)"
        uR"(puedes|podrías|por favor)\b\W*)*)"_s.arg(greetings, name),
        options);
    return QString(text).remove(courtesies);
}
