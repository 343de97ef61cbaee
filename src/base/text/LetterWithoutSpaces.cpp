/*
 * Looks back from the end of the text to its last letter: "はい!" needs no space, whereas "Yes!"
 * does.
 */
#include "base/text/LetterWithoutSpaces.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

bool needsSpaceAfter(const QString& text)
{
    static const QRegularExpression noSpaceNeeded(uR"((?:\s|%1\P{L}*)$)"_s.arg(letterWithoutSpaces),
                                                  QRegularExpression::UseUnicodePropertiesOption);
    return !text.contains(noSpaceNeeded);
}
