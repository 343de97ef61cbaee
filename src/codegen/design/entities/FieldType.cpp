/*
 * Turns the type words of a data model into a `FieldType` and back into text. `parse` tries
 * explicit notations first, such as "entity:Book" or "[Book]", then text that starts with a
 * capital and names an entity, then the first word in the `types` table, and last an entity
 * mentioned anywhere. `inferFromFieldName` has no type text to read and goes through the `hints`
 * table instead. Both tables hold their words in strings separated by single spaces, which are
 * split on each lookup.
 */
#include "codegen/design/entities/FieldType.h"

#include "codegen/names/Identifier.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;
using Kind = FieldType::Kind;

namespace {
// `parse` compares these words with the lowercased first word of a type, so they must be in lower
// case. A bare "list" or "array" gives a list without an entity.
constexpr struct
{
    Kind kind;
    QStringView words;
} types[] = {
    {Kind::string,
     u"string str text varchar nvarchar char character uuid guid url uri email phone enum json object any file image "
     u"color password"},
    {Kind::number,
     u"number num integer int bigint smallint tinyint long short float double real decimal numeric currency money "
     u"percentage"},
    {Kind::boolean, u"boolean bool"},
    {Kind::date, u"date datetime timestamp timestamptz time"},
    {Kind::entityList, u"array list"},
};

using Words = const QStringList&;

/// Words in a name that reveal its type. The first match wins.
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

/// Falls back to `string` if there's no such entity.
FieldType reference(Kind kind, const QString& text, const QStringList& entities)
{
    const QString name = Identifier::typeFrom(text);
    // The comparison ignores case, but the result has the spelling of the known entity.
    const auto known = std::ranges::find_if(
        entities, [&](const QString& entity) { return entity.compare(name, Qt::CaseInsensitive) == 0; });
    return known == entities.end() ? FieldType() : FieldType{kind, *known};
}

/// Finds an entity in "Order Item", "Orders", or "reference to Order". Returns nothing if the text names none of them.
std::optional<FieldType> mentioned(const QString& text, const QStringList& entities)
{
    static const QRegularExpression many(uR"(\[\]|\bmany\b)"_s);
    // Letters without case, as in Japanese, may start a name, too. In "reference to Order Item",
    // the match is "Order Item".
    static const QRegularExpression name(uR"([\p{Lu}\p{Lo}][\w\p{M}$]*( [\p{Lu}\p{Lo}][\w\p{M}$]*)*)"_s,
                                         QRegularExpression::UseUnicodePropertiesOption);
    const QString found = Identifier::typeFrom(name.match(text).captured());
    // The exact name goes first, so that an entity such as Address isn't taken for a plural. If
    // "Orders" isn't an entity, it loses its "s" and becomes a list of Order.
    if (entities.contains(found))
        return FieldType{text.contains(many) ? Kind::entityList : Kind::entity, found};
    if (found.endsWith(u's') && entities.contains(found.chopped(1)))
        return FieldType{Kind::entityList, found.chopped(1)};
    return {};
}
} // namespace

std::optional<FieldType> FieldType::parse(const QString& untrimmed, const QStringList& availableEntities)
{
    static const QRegularExpression entity(uR"(^entity(list)?:(.*))"_s, QRegularExpression::CaseInsensitiveOption);
    // Each of the three notations has its own group: "[Book]" sets group 1, "list of Books" group
    // 2, and "Book[]" group 3. `lastCapturedIndex` finds the one that was used.
    static const QRegularExpression list(uR"(^\[([^\]]+)\]|^(?:list|array)(?:<|\[| of )([^>\]]+)|^(\w+)\[\])"_s,
                                         QRegularExpression::CaseInsensitiveOption);
    // `\K` drops what stands before it from the match, so "long text" and "multi-line text" give
    // "text", a string, while "long" alone stays "long", a number.
    static const QRegularExpression firstWord(uR"(^(?:(?:long|multi-?line)[ _-]?(?=text))?\K\w+)"_s,
                                              QRegularExpression::CaseInsensitiveOption);
    const QString text = untrimmed.trimmed();
    if (const auto match = entity.match(text); match.hasMatch())
        return reference(match.hasCaptured(1) ? Kind::entityList : Kind::entity, match.captured(2), availableEntities);
    if (const auto match = list.match(text); match.hasMatch()) {
        const QString element = match.captured(match.lastCapturedIndex());
        const FieldType many = reference(Kind::entityList, element, availableEntities);
        // `reference` answers with a plain string if it doesn't know the element. "Books" then
        // gets a second chance in `mentioned`, which finds Book.
        return many == FieldType() ? mentioned(element, availableEntities).value_or(many) : many;
    }
    // "Date" means an entity with that name, if there is one, but "date" is always the type.
    if (const auto type = mentioned(text, availableEntities); type && text.front().isUpper())
        return type;
    const QString word = firstWord.match(text).captured().toLower();
    for (const auto& [kind, words] : types) {
        if (words.split(u' ').contains(word))
            return FieldType{kind};
    }
    // Reached by text such as "reference to Order", which starts in lower case with a word that
    // isn't in the table.
    return mentioned(text, availableEntities);
}

FieldType FieldType::inferFromFieldName(const QString& name)
{
    const QStringList wordsOfName = Identifier::words(name);
    // The hints call `first()` and `last()`, which need at least one word.
    if (wordsOfName.isEmpty())
        return {};
    // The order of the rows decides between several hints: a name with the words "has" and "date"
    // is a date, since the date rows come before the boolean ones.
    for (const auto& hint : hints) {
        for (const QStringView word : hint.words.split(u' ')) {
            if (hint.matches(wordsOfName, word))
                return {hint.kind};
        }
    }
    return {};
}

// A date needs its own case, because `jsType` calls it a string and `parse` would then lose the
// type. A list without an entity becomes "array", which `parse` reads as such a list again.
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
    case Kind::entity: // the record's ID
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
