#include "ai/secrets/DetectedSecret.h"

#include "base/text/Text.h"

using namespace Qt::StringLiterals;

DetectedSecret DetectedSecret::of(const QString& type, const QString& secret)
{
    return {type, firstCharacters(secret, std::min<qsizetype>(4, characterCount(secret) / 4)) + u"••••"_s};
}
