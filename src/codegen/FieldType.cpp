/*
 * Finds the type of a field from what a model wrote as its type, or from the field's name, and
 * gives the type's TypeScript name. Parsing tries the notations that carry an entity's name before
 * the table of plain words, and falls back to a string. Guessing by name goes through an ordered
 * table of hints, where the first match decides.
 */
#include "codegen/FieldType.h"

#include <algorithm>
#include <QStringList>

using namespace Qt::StringLiterals;
using Kind = FieldType::Kind;

namespace {
// Compared with the whole text in lower case, so the entries must be in lower case as well.
constexpr struct
{
    QStringView text;
    Kind kind;
} words[] = {
    {u"number", Kind::number}, {u"integer", Kind::number},   {u"int", Kind::number},      {u"float", Kind::number},
    {u"double", Kind::number}, {u"decimal", Kind::number},   {u"numeric", Kind::number},  {u"boolean", Kind::boolean},
    {u"bool", Kind::boolean},  {u"date", Kind::date},        {u"datetime", Kind::date},   {u"timestamp", Kind::date},
    {u"time", Kind::date},     {u"array", Kind::entityList}, {u"list", Kind::entityList},
};

/// Names that tell their type, in the order in which they are asked.
constexpr struct
{
    // The order settles names that fit several hints: "priceUpdatedAt" is a date although it
    // contains "price", and "hasPrice" is a boolean.
    Kind kind;
    bool (*matches)(QStringView name, QStringView part);
    // Separated by single spaces, and in lower case like the name they are compared with.
    QStringView parts;
} hints[] = {
    {Kind::date, [](QStringView name, QStringView part) { return name.endsWith(part); }, u"date at"},
    {Kind::date, [](QStringView name, QStringView part) { return name.contains(part); }, u"timestamp"},
    {Kind::date, [](QStringView name, QStringView part) { return name == part; }, u"birthday dob"},
    {Kind::boolean, [](QStringView name, QStringView part) { return name.startsWith(part); }, u"is has can"},
    {Kind::boolean, [](QStringView name, QStringView part) { return name == part; },
     u"active enabled completed done published verified"},
    {Kind::number, [](QStringView name, QStringView part) { return name.contains(part); },
     u"count quantity amount price total number"},
    {Kind::number, [](QStringView name, QStringView part) { return name == part; },
     u"age size weight height width length order priority rating score"},
};

/// The text between the two; empty unless the text has both and something between them.
QString between(const QString& text, const QString& start, const QString& end)
{
    // The check of the length keeps start and end from sharing characters, so that chopped() never
    // has to remove more than is left.
    if (!text.startsWith(start, Qt::CaseInsensitive) || !text.endsWith(end) || text.size() < start.size() + end.size())
        return {};
    return text.sliced(start.size()).chopped(end.size()).trimmed();
}
} // namespace

FieldType FieldType::parse(const QString& untrimmed)
{
    const QString text = untrimmed.trimmed();
    // The prefix is matched in any case, and its 7 characters are cut off: "Entity: Task" refers
    // to "Task". The name is taken as written, without a check that such an entity exists.
    if (text.startsWith(u"entity:", Qt::CaseInsensitive))
        return {Kind::entity, text.sliced(7).trimmed()};
    if (text.startsWith(u"entitylist:", Qt::CaseInsensitive))
        return {Kind::entityList, text.sliced(11).trimmed()};
    // Only a capital letter marks an entity: "[Task]" is a list of tasks, while "[string]" goes on
    // to the table of words, isn't found there and ends as a string.
    if (const QString element = between(text, u"["_s, u"]"_s); !element.isEmpty() && element.front().isUpper())
        return {Kind::entityList, element};
    if (const QString element = between(text, u"list<"_s, u">"_s); !element.isEmpty())
        return {Kind::entityList, element};
    // A bare "list" or "array" gives a list with no entity. EntityDefinition::listFrom() later
    // looks for one by the field's name.
    const auto* word = std::ranges::find(words, text.toLower(), [](const auto& word) { return word.text; });
    return {word == std::end(words) ? Kind::string : word->kind};
}

FieldType FieldType::inferFromFieldName(const QString& name)
{
    const QString lower = name.toLower();
    for (const auto& hint : hints) {
        for (const QStringView part : hint.parts.split(u' ')) {
            if (hint.matches(lower, part))
                return {hint.kind};
        }
    }
    return {};
}

QString FieldType::jsType() const
{
    switch (kind) {
    case Kind::entityList:
        // A list of Task gives "Task[]"; a list without a known entity gives "array".
        return entity.isEmpty() ? u"array"_s : entity + u"[]"_s;
    case Kind::entity: // by its id
    case Kind::number:
        return u"number"_s;
    case Kind::boolean:
        return u"boolean"_s;
    case Kind::string:
    case Kind::date:
        break;
    }
    return u"string"_s;
}
