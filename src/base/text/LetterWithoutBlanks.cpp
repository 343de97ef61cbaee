/*
 * Tests the end of the text, looking past punctuation and digits: "好。" needs no blank, whereas
 * "Yes." does.
 */
#include "base/text/LetterWithoutBlanks.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

bool needsBlankBehind(const QString& text)
{
    static const QRegularExpression noBlank(uR"((?:\s|%1\P{L}*)$)"_s.arg(letterWithoutBlanks),
                                            QRegularExpression::UseUnicodePropertiesOption);
    return !text.contains(noBlank);
}
