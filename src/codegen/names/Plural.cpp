/*
 * Picks one of three endings from the last letters of a name, whatever their case.
 */
#include "codegen/names/Plural.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

QString pluralize(const QString& name)
{
    static const QRegularExpression consonantAndY(u"[^aeiou]y$"_s, QRegularExpression::CaseInsensitiveOption);
    static const QRegularExpression sibilant(u"([sxz]|[cs]h)$"_s, QRegularExpression::CaseInsensitiveOption);
    // Entry gives Entries, but Key has a vowel before its y and gives Keys.
    if (name.contains(consonantAndY))
        return name.chopped(1) + u"ies"_s;
    return name + (name.contains(sibilant) ? u"es"_s : u"s"_s);
}
