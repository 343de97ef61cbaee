/*
 * Turns the entities into the JSON values that templates fill in. entityValues creates a
 * Description, whose Tables object has already removed duplicate fields and named the tables and
 * columns. Each entity is then described field by field, and meanwhile its references and lists
 * are noted under the entity they point to. These notes are added as usedBy in a second pass.
 * Names are claimed along the way, so the order of entities and fields decides which gets a plain
 * name and which a numbered one.
 */
#include "generators/backend/EntityValues.h"

#include "base/EnumTable.h"
#include "base/text/Text.h"
#include "codegen/design/entities/DataModel.h"
#include "codegen/names/Identifier.h"
#include "codegen/names/NamesOf.h"
#include "generators/backend/BackendPlan.h"
#include "generators/backend/Backends.h"
#include "generators/backend/Spelling.h"
#include "generators/backend/Tables.h"

#include <algorithm>
#include <QFileInfo>
#include <QJsonObject>

using namespace Qt::StringLiterals;
using namespace Spelling;
using Kind = FieldType::Kind;

namespace {
// The order must match the columns of each row in types, because typeValues pairs them by
// position.
const QStringList typeColumns = {u"js"_s,     u"python"_s, u"kind"_s,     u"java"_s,
                                 u"sqlite"_s, u"mysql"_s,  u"postgres"_s, u"empty"_s};

/// The name of a field's type in each language and database, and its empty value in SQL. "kind" is
/// for names in Go and Java.
constexpr auto types = enumTable<Kind, std::array<QStringView, 8>>({
    {Kind::entity, {u"reference", u"StrictInt", u"Reference", u"Long", u"INTEGER", u"BIGINT", u"BIGINT", u""}},
    {Kind::entityList, {u"list", u"Ids", u"List", u"List<Long>", u"", u"", u"", u""}},
    {Kind::string, {u"string", u"Text", u"Text", u"String", u"TEXT", u"LONGTEXT", u"TEXT", u"''"}},
    {Kind::number, {u"number", u"Number", u"Number", u"Double", u"REAL", u"DOUBLE", u"DOUBLE PRECISION", u"0"}},
    {Kind::boolean, {u"boolean", u"StrictBool", u"Boolean", u"Boolean", u"INTEGER", u"BOOLEAN", u"BOOLEAN", u"FALSE"}},
    {Kind::date, {u"date", u"Date", u"Date", u"LocalDateTime", u"TEXT", u"DATETIME", u"TIMESTAMP", u""}},
});

QJsonObject typeValues(Kind kind)
{
    QJsonObject values;
    for (qsizetype column = 0; column < typeColumns.size(); ++column)
        values[typeColumns[column]] = types[int(kind)][column].toString();
    return values;
}

/// What follows the type of a required field's column, so that records from before the field existed get an empty
/// value. Only the service insists on a value, because the field may be optional or gone in a later data model.
QString defaultOf(Kind kind)
{
    // For a string this gives DEFAULT (''). MySQL accepts a default for a text column only as an
    // expression in brackets. Dates, references and lists have no empty value, so they get no
    // default.
    const QString empty = typeValues(kind).value(u"empty").toString();
    return empty.isEmpty() ? QString() : u" DEFAULT (%1)"_s.arg(empty);
}

/// Template keys for the names of an entity's files, without folder and suffix. These are also the names of its modules
/// or classes.
constexpr std::pair<FileRole, QStringView> fileKeys[] = {{FileRole::model, u"modelFile"},
                                                         {FileRole::payload, u"payloadFile"},
                                                         {FileRole::repository, u"repositoryFile"},
                                                         {FileRole::service, u"serviceFile"},
                                                         {FileRole::route, u"routeFile"}};

QJsonObject withFileNames(QJsonObject values, const QString& entity, const CodeGenerationRequest& request)
{
    // A role that the backend has no file for gets no key. baseName stops at the first dot, so a
    // file called book.service.ts would give book.
    for (const auto& [role, key] : fileKeys) {
        if (std::ranges::count(backendOf(request).entityFiles, role, &EntityFile::role) > 0)
            values[key] = QFileInfo(BackendPlan::pathOf(request, role, entity)).baseName();
    }
    return values;
}

/// The candidates that the schemas of an entity with these fields have to import.
QString pythonNames(const QJsonArray& fields, QStringList candidates)
{
    QStringList used = {u"Body"_s};
    for (const QJsonValue& field : fields) {
        used << field[u"type"][u"python"].toString();
        if (field[u"needsAlias"].toBool())
            used << u"Field"_s;
        if (field[u"isList"].toBool())
            used << u"ListUpdate"_s;
    }
    // Filtering the candidates, not the used names, drops duplicates and keeps the caller's order.
    // One string and one reference leave "Body, Text" of the validation names.
    candidates.removeIf([&](const QString& name) { return !used.contains(name); });
    return candidates.join(u", ");
}

// An object serves for one call of describe(), since that claims names and adds to m_uses. A
// second call would number the tables of lists again and note each use twice.
class Description
{
public:
    Description(const QList<EntityDefinition>& entities, const CodeGenerationRequest& request)
        : m_request(request), m_tables(entities, request)
    {
    }

    QJsonArray describe()
    {
        QList<QJsonObject> described;
        for (const EntityDefinition& entity : m_tables.entities())
            described << describe(entity);
        // An earlier entity may be the target of a later one: with Book before Loan, Book's uses
        // are complete only once Loan has been described.
        QJsonArray values;
        for (QJsonObject& entity : described) {
            const QString name = entity.value(u"name").toString();
            entity[u"usedBy"_s] = m_uses.value(name);
            values << withFileNames(entity, name, m_request);
        }
        return values;
    }

private:
    QJsonObject describe(const EntityDefinition& entity)
    {
        QJsonArray fields, columns, lists;
        QStringList names;
        for (const FieldDefinition& field : entity.fields) {
            QJsonObject described = describe(entity, field);
            const QString key = jsonKey(field.name, m_request);
            // Keys that Pydantic can't take get a name from their position, counted from 1. The
            // field isn't in the list yet, so a third field with the key model_year becomes
            // field3_.
            const bool needsAlias = !isPythonAttribute(key);
            described[u"needsAlias"_s] = needsAlias;
            described[u"attribute"_s] = needsAlias ? u"field%1_"_s.arg(fields.size() + 1) : key;
            const QString member = memberOf(entity, field);
            described[u"member"_s] = member;
            described[u"accessor"_s] = accessorOf(member);
            described[u"memberType"_s] = javaType(field.type);
            if (!field.type.entity.isEmpty())
                described[u"target"_s] = withFileNames({}, field.type.entity, m_request);
            fields << described;
            names << (field.label.isEmpty() ? key : u"%1 (%2)"_s.arg(key, field.label));
            // A list that only mirrors a reference stays in fields but joins neither columns nor
            // lists, because nothing is stored for it.
            if (described.value(u"otherSide").isNull())
                (field.type.kind == Kind::entityList ? lists : columns) << described;
        }
        QString goName = Identifier::withoutMarks(entity.name);
        while (m_goNames.contains(goName)) // "ข่าว" and "ข้าว" both become khaw
            goName += u'2';
        m_goNames << goName;
        const auto hasMember = [&](QStringView flag) {
            return std::ranges::any_of(
                fields, [&](const QJsonValue& field) { return field[flag].toBool() && field[u"hasMember"].toBool(); });
        };
        const bool changesLists =
            std::ranges::any_of(fields, [](const QJsonValue& field) { return field[u"isList"].toBool(); });
        // Go exports only names that begin with a capital, so exportedName puts an X before the
        // others. An entity's name must not be empty, because its first character is read here.
        return {{u"name"_s, entity.name},
                {u"plural"_s, Identifier::inWords(entity.pluralName)},
                {u"hasDates"_s, hasMember(u"isDate")},
                {u"hasLists"_s, hasMember(u"isList")},
                {u"pydanticNames"_s, pythonNames(fields, {u"Field"_s, u"StrictBool"_s, u"StrictInt"_s})},
                {u"validationNames"_s,
                 pythonNames(fields, {u"Body"_s, u"Date"_s, u"Ids"_s, u"ListUpdate"_s, u"Number"_s, u"Text"_s})},
                {u"changesLists"_s, changesLists},
                {u"goName"_s, goName},
                {u"exportedName"_s, entity.name.front().isUpper() ? goName : QString(u'X' + goName)},
                {u"route"_s, routeOf(entity)},
                {u"isAccount"_s, isAccount(entity)},
                {u"formerName"_s, legacyNameOf(entity)},
                {u"hasFormerLogins"_s, isAccount(entity) && !m_request.earlierEntities.isEmpty()},
                {u"table"_s, m_tables.nameOf(entity.name)},
                {u"fields"_s, fields},
                {u"columns"_s, columns},
                {u"lists"_s, lists},
                {u"fieldNames"_s, isAccount(entity) ? u"email, username, role"_s : names.join(u", ")}};
    }

    bool isAccount(const EntityDefinition& entity) const { return m_request.includeAuth && entity.isAuthUserEntity(); }

    /// The column that told the records of a User entity apart before they became accounts. Empty for any other entity.
    QString legacyNameOf(const EntityDefinition& entity) const
    {
        if (!isAccount(entity))
            return {};
        // The first text field that accounts don't have by default is taken, in the order of the
        // fields. If there is none, the name stays empty.
        const QStringList usual = namesOf(EntityDefinition::authUser().fields);
        const auto own = std::ranges::find_if(entity.fields, [&](const FieldDefinition& field) {
            return field.type.kind == Kind::string && !usual.contains(field.name);
        });
        return own == entity.fields.end() ? QString() : m_tables.columnOf(entity, *own);
    }

    /// JPA stores the records that a field refers to. A document stores their IDs, because MongoDB has no joins.
    QString javaType(const FieldType& type) const
    {
        const QString javaType = typeValues(type.kind).value(u"java").toString();
        if (type.entity.isEmpty() || !traitsOf(m_request.databaseType).isSql)
            return javaType;
        // A public class in Java has the name of its file, so the model's file name serves as the
        // type.
        const QString target = withFileNames({}, type.entity, m_request).value(u"modelFile").toString();
        return type.kind == Kind::entityList ? u"List<%1>"_s.arg(target) : target;
    }

    QJsonObject describe(const EntityDefinition& entity, const FieldDefinition& field)
    {
        const bool isList = field.type.kind == Kind::entityList;
        const bool isReference = field.type.kind == Kind::entity;
        const bool isSql = traitsOf(m_request.databaseType).isSql;
        const QJsonValue otherSide = otherSideOf(entity, field);
        const bool hasTable = isList && isSql && otherSide.isNull();
        const QString name = isSql ? snakeCase(field.name) : field.name;
        // Tables has claimed the names of all entities beforehand, so a list gives way: authors in
        // Book prefers book_authors, but gets book_authors_2 if there is an entity called
        // BookAuthors. A mirrored list claims a name too, because the uses below need the table it
        // may once have had.
        const QString table =
            isList && isSql ? m_tables.claim(m_tables.nameOf(entity.name) + u'_' + name) : m_tables.nameOf(entity.name);
        // A list's table pairs owner_id with item_id. A mirrored list in SQL gets an empty column
        // name, because Tables keeps none for it.
        const QString column = hasTable ? u"item_id"_s : m_tables.columnOf(entity, field);
        // One entry for each place that holds IDs of the target. For a reference called book in
        // Loan, Book gets the table loan, the column book and the owner id. For a stored list
        // called books in Shelf, in SQL, it gets shelf_books, item_id and owner_id.
        if ((isList && otherSide.isNull()) || isReference) {
            m_uses[field.type.entity] << QJsonObject{{u"name"_s, entity.name},
                                                     {u"table"_s, table},
                                                     {u"column"_s, column},
                                                     {u"owner"_s, hasTable ? u"owner_id"_s : u"id"_s}};
        } else if (isList && isSql) {
            // The list may have a table of its own from before there was a field on the other side. The rows in that
            // table must not keep a record from being deleted, so treat them as the record's references to itself.
            m_uses[field.type.entity] << QJsonObject{{u"name"_s, field.type.entity},
                                                     {u"table"_s, table},
                                                     {u"column"_s, u"item_id"_s},
                                                     {u"owner"_s, u"item_id"_s}};
        }
        // Index names are claimed from the same pool as tables, because PostgreSQL and SQLite keep
        // both in one namespace. A reference called author in the table book gives
        // book_author_index. hasOddColumn marks a column that can't be derived from the field's
        // name, such as xmin_2 for xmin.
        return {{u"name"_s, field.name},
                {u"key"_s, jsonKey(field.name, m_request)},
                {u"hasTable"_s, hasTable},
                {u"otherSide"_s, otherSide},
                {u"hasMember"_s, isSql || otherSide.isNull()},
                {u"type"_s, typeValues(field.type.kind)},
                {u"isRequired"_s, m_tables.isRequired(entity, field)},
                {u"default"_s, m_tables.isRequired(entity, field) ? defaultOf(field.type.kind) : QString()},
                {u"isReference"_s, isReference},
                {u"isList"_s, isList},
                {u"isDate"_s, field.type.kind == Kind::date},
                {u"table"_s, table},
                {u"column"_s, column},
                {u"index"_s, isReference || hasTable ? m_tables.claim(table + u'_' + column + u"_index"_s) : QString()},
                {u"hasOddColumn"_s, column != name},
                {u"targetTable"_s, m_tables.nameOf(field.type.entity)}};
    }

    /// For a list that isn't stored, because it only shows a reference from the other side: that reference. Null if the
    /// list is stored.
    QJsonValue otherSideOf(const EntityDefinition& entity, const FieldDefinition& list) const
    {
        const FieldDefinition* reference = DataModel::otherSideOf(entity, list, m_tables.entities());
        // Only a single reference can supply the list. If the other side holds a list too, or
        // nothing, this list is stored itself.
        if (!reference || reference->type.kind != Kind::entity)
            return {};
        const auto target = std::ranges::find(m_tables.entities(), list.type.entity, &EntityDefinition::name);
        return QJsonObject{{u"column"_s, m_tables.columnOf(*target, *reference)},
                           {u"isRequired"_s, m_tables.isRequired(*target, *reference)},
                           {u"member"_s, memberOf(*target, *reference)},
                           {u"accessor"_s, accessorOf(memberOf(*target, *reference))}};
    }

    static QString memberOf(const EntityDefinition& entity, const FieldDefinition& field)
    {
        // The position counts from 1 within the fields that Tables kept, so the entity must come
        // from there. ISBN as the second field becomes field2_, because a member has to begin with
        // a small letter.
        return isJavaMember(field.name) ? field.name : u"field%1_"_s.arg(entity.fields.indexOf(field) + 1);
    }
    static QString accessorOf(const QString& member) { return member.front().toUpper() + member.sliced(1); }

    const CodeGenerationRequest& m_request;
    Tables m_tables;
    QStringList m_goNames;
    QHash<QString, QJsonArray> m_uses;
};
} // namespace

QJsonArray entityValues(const QList<EntityDefinition>& entities, const CodeGenerationRequest& request)
{
    return Description(entities, request).describe();
}

// A User entity has the route users even without logins, whereas isAccount also requires them.
QString routeOf(const EntityDefinition& entity)
{
    return entity.isAuthUserEntity() ? u"users"_s : inLowerCase(entity.name);
}
