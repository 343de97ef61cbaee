#include "codegen/design/entities/FieldType.h"

#include "codegen/names/Identifier.h"

#include <algorithm>

using namespace Qt::StringLiterals;
using Kind = FieldType::Kind;

namespace {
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

using Words = const QStringList&;

/// Words that tell a name's type, in the order in which they are asked.
constexpr struct
{
    Kind kind;
    bool (*matches)(Words name, QStringView word);
    QStringView words;
} hints[] = {
    {Kind::date, [](Words name, QStringView word) { return name.last() == word; }, u"date at"},
    {Kind::date, [](Words name, QStringView word) { return name.contains(word); }, u"timestamp"},
    {Kind::date, [](Words name, QStringView word) { return name.join(u"") == word; }, u"birthday dob"},
    {Kind::boolean, [](Words name, QStringView word) { return name.first() == word; }, u"is has can"},
    {Kind::boolean, [](Words name, QStringView word) { return name.join(u"") == word; },
     u"active enabled completed done published verified"},
    {Kind::number, [](Words name, QStringView word) { return name.contains(word); },
     u"count quantity amount price total"},
    {Kind::number, [](Words name, QStringView word) { return name.join(u"") == word; },
     u"age weight height width length order rating score"},
};

/// The text between the two; empty unless the text has both and something between them.
QString between(const QString& text, const QString& start, const QString& end)
{
    if (!text.startsWith(start, Qt::CaseInsensitive) || !text.endsWith(end) || text.size() < start.size() + end.size())
        return {};
    return text.sliced(start.size()).chopped(end.size()).trimmed();
}

/// A `string` when there is no such entity.
FieldType reference(Kind kind, const QString& text, const QStringList& entities)
{
    const QString name = Identifier::typeFrom(text);
    const auto known = std::ranges::find_if(
        entities, [&](const QString& entity) { return entity.compare(name, Qt::CaseInsensitive) == 0; });
    return known == entities.end() ? FieldType() : FieldType{kind, *known};
}
} // namespace

FieldType FieldType::parse(const QString& untrimmed, const QStringList& availableEntities)
{
    const QString text = untrimmed.trimmed();
    if (text.startsWith(u"entity:", Qt::CaseInsensitive))
        return reference(Kind::entity, text.sliced(7), availableEntities);
    if (text.startsWith(u"entitylist:", Qt::CaseInsensitive))
        return reference(Kind::entityList, text.sliced(11), availableEntities);
    if (const QString element = between(text, u"["_s, u"]"_s); !element.isEmpty() && element.front().isUpper())
        return reference(Kind::entityList, element, availableEntities);
    if (const QString element = between(text, u"list<"_s, u">"_s); !element.isEmpty())
        return reference(Kind::entityList, element, availableEntities);
    if (!text.isEmpty() && text.front().isUpper()) {
        const QString name = Identifier::typeFrom(text);
        if (availableEntities.contains(name))
            return {text.endsWith(u"[]") ? Kind::entityList : Kind::entity, name};
        if (name.endsWith(u's') && availableEntities.contains(name.chopped(1)))
            return {Kind::entityList, name.chopped(1)};
    }
    const auto* word = std::ranges::find(words, text.toLower(), [](const auto& word) { return word.text; });
    return {word == std::end(words) ? Kind::string : word->kind};
}

FieldType FieldType::inferFromFieldName(const QString& name)
{
    const QStringList wordsOfName = Identifier::words(name);
    if (wordsOfName.isEmpty())
        return {};
    for (const auto& hint : hints) {
        for (const QStringView word : hint.words.split(u' ')) {
            if (hint.matches(wordsOfName, word))
                return {hint.kind};
        }
    }
    return {};
}

QString FieldType::text() const
{
    if (kind == Kind::entity)
        return entity;
    if (kind == Kind::entityList && !entity.isEmpty())
        return u'[' + entity + u']';
    return kind == Kind::date ? u"date"_s : jsType();
}

QString FieldType::jsType() const
{
    switch (kind) {
    case Kind::entityList:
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
