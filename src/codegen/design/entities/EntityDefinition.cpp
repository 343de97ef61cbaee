/*
 * Provides the built-in user, makes readable labels, and reads entities from JSON. For a reply,
 * `EntityJson` finds the array, `listFrom` turns its objects into drafts, and
 * `EntityDraft::finalize` makes the definitions. Parts with the wrong JSON type are skipped or
 * left empty on the way, and no error is reported.
 */
#include "codegen/design/entities/EntityDefinition.h"

#include "codegen/design/entities/EntityDraft.h"
#include "codegen/design/entities/EntityJson.h"
#include "codegen/names/Identifier.h"

#include <algorithm>
#include <QJsonObject>
#include <QRegularExpression>

using namespace Qt::StringLiterals;
using Kind = FieldType::Kind;

namespace {
// All or nothing: a single element that isn't an object makes the result empty, and so does a
// value that isn't an array.
QList<QJsonObject> objectsIn(const QJsonValue& value)
{
    const QJsonArray array = value.toArray();
    QList<QJsonObject> objects;
    for (const QJsonValue& element : array) {
        if (!element.isObject())
            return {};
        objects << element.toObject();
    }
    return objects;
}

QList<EntityDraft::Field> fieldsIn(const QJsonValue& value)
{
    QList<EntityDraft::Field> fields;
    for (const QJsonObject& object : objectsIn(value)) {
        if (!object["type"_L1].isString())
            continue;
        // Only a boolean or a number counts as an answer, so 0 means optional and 1 required.
        // Anything else, such as "yes" or a missing key, stays open for the draft to settle.
        const QJsonValue required = object["required"_L1];
        fields << EntityDraft::Field{
            object["name"_L1].toString(), object["type"_L1].toString(),
            required.isBool() || required.isDouble() ? std::optional(required.toVariant().toBool()) : std::nullopt,
            object["label"_L1].toString()};
    }
    return fields;
}
} // namespace

QString FieldDefinition::shownLabel() const
{
    return label.isEmpty() ? Identifier::asLabel(name) : label;
}

// There's one shared instance, created on first use. Callers may keep the reference, but have to
// copy the user to change it.
const EntityDefinition& EntityDefinition::authUser()
{
    static const EntityDefinition user{u"User"_s,
                                       u"Users"_s,
                                       {{.name = u"email"_s, .maxLength = 255},
                                        {.name = u"username"_s, .maxLength = 100},
                                        {u"passwordHash"_s},
                                        {.name = u"role"_s, .maxLength = 20},
                                        {u"refreshToken"_s, {}, false},
                                        {u"resetToken"_s, {}, false},
                                        {u"resetTokenExpiry"_s, {Kind::date}, false},
                                        {u"createdAt"_s, {Kind::date}, false},
                                        {u"updatedAt"_s, {Kind::date}, false}}};
    return user;
}

// The name alone isn't enough, because a project without logins can have a User of its own.
bool EntityDefinition::isAuthUserEntity() const
{
    return name == u"User" && std::ranges::count(fields, u"passwordHash"_s, &FieldDefinition::name) > 0;
}

QString EntityDefinition::pluralLabel() const
{
    // Splits before a capital that follows a small letter or digit, before the last capital of an
    // abbreviation, and at underscores. PDFFiles becomes "PDF" and "Files". Two small letters are
    // required after that last capital, so that URLs stays whole.
    static const QRegularExpression boundary(uR"((?<=[\p{Ll}\p{Nd}])(?=\p{Lu})|(?<=\p{Lu})(?=\p{Lu}\p{Ll}{2})|_)"_s);
    QStringList words = pluralName.split(boundary, Qt::SkipEmptyParts);
    for (QString& word : words) {
        // Later words become lowercase unless they have capitals after their first letter, so
        // OrderItems gives "Order items", but ScannedPDFs gives "Scanned PDFs". Empty parts were
        // skipped, so each word has a first letter to cut off.
        if (&word != &words.first() && word.sliced(1) == word.sliced(1).toLower())
            word = word.toLower();
    }
    const QString text = words.join(u' ');
    return text.left(1).toUpper() + text.mid(1);
}

QList<EntityDefinition> EntityDefinition::listFrom(const QJsonArray& array, bool withLogins, const List& earlier)
{
    QList<EntityDraft> drafts;
    for (const QJsonObject& object : objectsIn(array))
        drafts << EntityDraft{object["name"_L1].toString(), object["pluralName"_L1].toString(),
                              fieldsIn(object["fields"_L1]), object["label"_L1].toString(),
                              object["firstPlural"_L1].toString()};
    return EntityDraft::finalize(drafts, withLogins, earlier);
}

QList<EntityDefinition> EntityDefinition::parseFromJSON(const QString& reply, bool withLogins, const List& earlier)
{
    return listFrom(EntityJson::entitiesIn(reply), withLogins, earlier);
}
