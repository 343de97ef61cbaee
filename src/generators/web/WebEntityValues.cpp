/*
 * Turns the entities of a design into the JSON values that the web templates read.
 * `webEntityValues` goes through the entities three times: first it settles the address of each
 * page, then it describes each entity and its fields, and finally it adds the references. The
 * order matters because a field can refer to an entity that comes later in the list. `describe`
 * works out a field's properties, and `cellsOf` adds the code snippets from the framework's
 * tables. Names that would collide with libraries, routes, or other entities are changed on the
 * way.
 */
#include "generators/web/WebEntityValues.h"

#include "base/EnumTable.h"
#include "base/text/Text.h"
#include "codegen/design/entities/DashboardHints.h"
#include "codegen/design/entities/DataModel.h"
#include "codegen/design/entities/EarlierModel.h"
#include "codegen/names/NamesOf.h"
#include "generators/backend/EntityValues.h"
#include "generators/backend/Tables.h"
#include "generators/web/RecordNaming.h"

#include <algorithm>
#include <QJsonObject>
#include <QUrl>

using namespace Qt::StringLiterals;
using Kind = FieldType::Kind;

namespace {
/// Whether "use" plus this name is a function in a library that the pages import.
bool isLibraryHook(const QString& name)
{
    // An entity called Query would get a hook `useQuery`, which clashes with the library's
    // function. `webEntityValues` therefore uses "QueryRecord" for its `one`. The comparison is
    // case-sensitive.
    static const QStringList hooks =
        u"Effect Field Form Mutation Navigate Params Query QueryClient Route Router State"_s.split(u' ');
    return hooks.contains(name);
}

/// The address of the entity's list. It must not be that of the backend, the board, or a page for accounts.
QString pageOf(const EntityDefinition& entity, bool hasLogins, bool hasBoard)
{
    // With logins, the entity Login moves to "/login-records". Without them, it keeps "/login".
    // "/api" is reserved in both cases.
    const QString page = u'/' + inLowerCase(entity.name);
    const bool isReserved = page == u"/api" || (hasLogins && (page == u"/login" || page == u"/settings")) ||
                            (hasBoard && page == u"/board");
    return isReserved ? page + u"-records"_s : page;
}

/// Whether form libraries would reject a field with this name, or confuse it with a method that every object has.
bool isMethod(const QString& field)
{
    static const QStringList methods =
        u"constructor hasOwnProperty isPrototypeOf propertyIsEnumerable prototype toLocaleString toString valueOf"_s
            .split(u' ');
    return methods.contains(field);
}

// Only the form's input is renamed: `valueOf` becomes `valueOfInput`. The record keeps the
// original name, and that's why the tables have separate placeholders for the two.
QString inputNameOf(const FieldDefinition& field)
{
    return isMethod(field.name) ? field.name + u"Input"_s : field.name;
}

// Collects the snippets for one field from all tables of the family. Keys are the tables' column
// names, so if two matching tables share a column, the later one wins.
QJsonObject cellsOf(const WebFamily& family, const FieldDefinition& field)
{
    QJsonObject cells;
    const DisplayName shown(field);
    // The tables' patterns are compared with lower-case words, such as "unit price" for
    // `unitPrice`. Write the patterns accordingly.
    const QString name = Identifier::inWords(field.name).toLower();
    for (const WebFieldTable& table : family.fieldTables) {
        // Takes the first row that fits, so the order of rows is their priority. A row without
        // words accepts any name of its kind.
        const auto row = std::ranges::find_if(table.rows, [&](const WebFieldTable::Row& row) {
            return row.kind == field.type.kind && name.contains(row.words);
        });
        // It's normal that a table has no row for a kind. The table of `SharedTables::display` has
        // none for references, for example, and then it adds nothing.
        if (row == table.rows.end())
            continue;
        // Cells and columns belong together by position, so a row with fewer cells would be read
        // past its end below.
        Q_ASSERT(row->cells.size() == table.columns.size());
        for (qsizetype column = 0; column < table.columns.size(); ++column) {
            const WebFieldTable::Cell& cell = row->cells[column];
            cells[QLatin1StringView(table.columns[column])] =
                QString::fromUtf8(field.isRequired ? cell.required : cell.optional)
                    .replace(u"<%name%>"_s, field.name)
                    .replace(u"<%inputName%>"_s, inputNameOf(field))
                    .replace(u"<%label%>"_s, shown.label)
                    .replace(u"<%words%>"_s, shown.words)
                    .replace(u"<%target%>"_s, field.type.entity);
        }
    }
    return cells;
}

// The loop in `describe` converts an index to a `Kind`, so the entry at each index has to belong
// to the kind with that value.
constexpr auto kindFlags = enumTable<Kind, QStringView>({
    {Kind::entity, u"isReference"},
    {Kind::entityList, u"isList"},
    {Kind::string, u"isText"},
    {Kind::number, u"isNumber"},
    {Kind::boolean, u"isBoolean"},
    {Kind::date, u"isDate"},
});

/// The field's rules, as a prompt has them: "required, max 100 chars".
QString ruleWords(const FieldDefinition& field)
{
    // "optional" appears only if there is no other rule. An optional field with a limit is
    // described as "max 100 chars" alone.
    QStringList rules;
    if (field.isRequired)
        rules << u"required"_s;
    if (field.maxLength)
        rules << u"max %1 chars"_s.arg(*field.maxLength);
    return rules.isEmpty() ? u"optional"_s : rules.join(u", ");
}

// Takes the field by value, because the copy is adapted to what the backend does before it's
// described.
QJsonObject describe(const WebFamily& family, const Tables& tables, const EntityDefinition& entity,
                     FieldDefinition field)
{
    bool isTimeStamp = false;
    // The comparison ignores case, so `CreatedAt` becomes `createdAt`. Whatever type the design
    // declares, the field is then an optional date.
    for (const QString& stamp : {u"createdAt"_s, u"updatedAt"_s}) {
        if (field.name.compare(stamp, Qt::CaseInsensitive) == 0) {
            field = {stamp, {Kind::date}, false}; // the backend sets timestamps
            isTimeStamp = true;
        }
    }
    // Remembered before the backend's rule replaces it below. The TypeScript type follows the
    // design, whereas the form follows the backend. A field can thus have no "?" in its type and
    // still no asterisk in the form.
    const bool isDeclaredRequired = field.isRequired;
    // If the other side is a reference, the list is read-only. Each item of an order refers to its order, so choosing
    // an item here would take it away from another order.
    const FieldDefinition* otherSide = DataModel::otherSideOf(entity, field, tables.entities());
    // Don't require more than the backend. If records require each other, one of them has to be created first.
    field.isRequired = tables.isRequired(entity, field);
    const Kind kind = field.type.kind;
    // This has to come after the change to `isRequired`, which decides between the required and
    // the optional version of each cell.
    QJsonObject values = cellsOf(family, field);
    values[u"name"] = field.name;
    values[u"inputName"] = inputNameOf(field);
    values[u"isMethod"] = isMethod(field.name);
    values[u"label"] = DisplayName(field).label;
    values[u"words"] = DisplayName(field).words;
    values[u"isRequired"] = field.isRequired;
    // A checkbox gets no asterisk, since leaving it unchecked is a valid answer.
    values[u"requiredMark"] = field.isRequired && kind != Kind::boolean ? u" *"_s : QString();
    values[u"optionalMark"] = isDeclaredRequired ? QString() : u"?"_s;
    // 0 stands for no limit, and kinds other than text have none.
    values[u"maxLength"] = kind == Kind::string ? field.maxLength.value_or(0) : 0;
    values[u"isLongText"] = field.isLongText;
    values[u"isFormer"] = EarlierModel::isFormer(field);
    values[u"element"] = field.isLongText ? u"textarea"_s : u"input"_s;
    values[u"ruleWords"] = ruleWords(field);
    values[u"isTimeStamp"] = isTimeStamp;
    // If both sides are lists, neither is read-only. For an order with `items` whose other side is
    // the reference `order`, `items` is read-only and `ownerField` is "order".
    const bool isReadOnly = otherSide && otherSide->type.kind == Kind::entity;
    values[u"isReadOnly"] = isReadOnly;
    values[u"ownerField"] = isReadOnly ? otherSide->name : QString();
    values[u"target"] = field.type.entity;
    values[u"typeScriptType"] = kind == Kind::entity ? field.type.entity : field.type.jsType();
    // Sets one flag to true and the others to false, so that templates can ask for a kind without
    // comparing strings.
    for (size_t flag = 0; flag < std::size(kindFlags); ++flag)
        values[kindFlags[flag]] = Kind(flag) == kind;
    return values;
}

// Filters a copy, so the entity keeps its password fields for the form. The table columns and the
// first fields are chosen from this list.
QList<FieldDefinition> withoutPasswords(const EntityDefinition& entity)
{
    QList<FieldDefinition> fields = entity.fields;
    fields.removeIf(isPassword);
    return fields;
}

/// The elements of a list in JavaScript: "['make', 'model'], ['plate']".
QString inJavaScript(const QList<QStringList>& groups)
{
    // There are no brackets around the whole, so the template has to add them. An empty group is
    // kept as "[]", since it has a meaning in `RecordNaming`. Names are quoted without escaping
    // and must therefore not contain quotation marks.
    QStringList lists;
    for (const QStringList& names : groups)
        lists << (names.isEmpty() ? u"[]"_s : u"['%1']"_s.arg(names.join(u"', '")));
    return lists.join(u", ");
}

/// The entities that these fields refer to, without duplicates. `values` describe all entities.
QJsonArray referencesOf(const QList<FieldDefinition>& fields, const QJsonArray& values)
{
    QJsonArray references;
    // Starts with the empty string, which is the target of fields that aren't references, so these
    // are skipped along with duplicates.
    QStringList seen = {QString()};
    for (const FieldDefinition& field : fields) {
        const QString& target = field.type.entity;
        if (seen.contains(target))
            continue;
        seen << target;
        // Assumes at first that the target is the account type, which has no entity in the design.
        // If the loop finds an entity with that name, its values replace these. For an account,
        // `lower`, `module`, and `many` remain unset.
        QJsonObject reference = {{u"name"_s, target}, {u"isAuthUser"_s, true}, {u"endpoint"_s, u"/users"_s}};
        for (const QJsonValue& other : values) {
            if (other[u"name"] != target)
                continue;
            reference[u"isAuthUser"] = false;
            for (const QString& key : {u"lower"_s, u"module"_s, u"many"_s, u"endpoint"_s})
                reference[key] = other[key];
        }
        references << reference;
    }
    return references;
}

// Lists the types that the entity's own type file has to import, each once.
QJsonArray importsOf(const EntityDefinition& entity, const QList<EntityDefinition>& entities)
{
    QJsonArray imports;
    // The entity's own name counts as seen, because a type that refers to itself needs no import.
    QStringList seen = {QString(), entity.name};
    for (const FieldDefinition& field : entity.fields) {
        const QString& target = field.type.entity;
        if (seen.contains(target))
            continue;
        seen << target;
        // A target that the design doesn't define is taken for the account type. If a field refers
        // to such a "Customer", the import reads "User as Customer", so the rest of the code can
        // use the design's name.
        const bool isAuthUser = std::ranges::count(entities, target, &EntityDefinition::name) == 0;
        imports << QJsonObject{{u"name"_s, isAuthUser && target != u"User" ? u"User as "_s + target : target},
                               {u"lower"_s, inLowerCase(target)},
                               {u"isAuthUser"_s, isAuthUser}};
    }
    return imports;
}
} // namespace

QJsonArray webEntityValues(const WebFamily& family, const QList<EntityDefinition>& entities, bool hasLogins,
                           bool hasBoard)
{
    const Tables tables(entities, {}); // these rules are the same for all backends
    // All addresses are needed before the first field is described, because `targetPage` may
    // belong to a later entity.
    QHash<QString, QString> pages;
    for (const EntityDefinition& entity : entities) {
        const QString page = pageOf(entity, hasLogins, hasBoard);
        // Encoding keeps the slash and turns "/straße" into "/stra%C3%9Fe". The value `segment`
        // below is never encoded, so it can differ from `page`.
        pages[entity.name] = family.encodesPages ? QString::fromLatin1(QUrl::toPercentEncoding(page, "/")) : page;
    }
    QJsonArray values;
    QStringList plurals;
    for (const EntityDefinition& entity : entities) {
        // The dashboard imports the hooks of all entities, so Person and People can't both have "People".
        const QString plural = pluralIdentifier(entity);
        // The earlier entity keeps the plain plural, and the later one gets "All" with its own
        // name. Reordering the entities can thus change these names.
        plurals << (plurals.contains(plural) ? u"All"_s + entity.name : plural);
        // Being the design's board entity isn't enough. It also needs a text field called exactly
        // "status", which supplies the board's columns.
        const bool isOnBoard = hasBoard && entity.name == DataModel::boardEntity(entities, hasLogins) &&
                               DashboardHints::fieldsOf(entity, Kind::string).contains(u"status"_s);
        const QStringList shown = namesOf(withoutPasswords(entity));
        // `mid` returns what is there if an entity has fewer fields. Both lists leave out
        // passwords.
        const QStringList columns = shown.mid(0, 8), first = shown.mid(0, 3);
        QJsonArray fields, firstFields, formFields, userLinks, ownLists;
        bool hasDates = false, hasFormerFields = false;
        QString blankPasswords; // added to a copy of the inputs, so that passwords aren't kept
        for (const FieldDefinition& field : entity.fields) {
            QJsonObject described = describe(family, tables, entity, field);
            // Empty if the field isn't a reference or its target has no entity in the design.
            described[u"targetPage"] = pages.value(field.type.entity);
            described[u"isColumn"] = columns.contains(field.name);
            described[u"isBoardColumn"] = isOnBoard && field.name == u"status";
            fields << described;
            // Uses the described field instead of the declared one, so that a timestamp declared
            // as text counts as a date too.
            hasDates |= described[u"isDate"].toBool();
            hasFormerFields |= described[u"isFormer"].toBool();
            // For a field `password`, this adds ", password: undefined". The leading comma lets
            // the text follow other properties. It uses the input's name because it's meant for
            // the inputs.
            if (isPassword(field))
                blankPasswords += u", %1: undefined"_s.arg(described[u"inputName"].toString());
            if (described[u"isReadOnly"].toBool())
                ownLists << described;
            if (first.contains(field.name))
                firstFields << fields.last();
            // With logins, a link to the user is listed separately and left out of the form.
            // Automatic fields are left out too, unless the backend requires them, because a form
            // without them could never be saved. Without logins, links to users are treated like
            // any other field.
            if (hasLogins && family.userLinks.contains(field.name.toLower()))
                userLinks << fields.last();
            else if (!family.automaticFields.contains(field.name.toLower()) || fields.last()[u"isRequired"].toBool())
                formFields << fields.last();
        }
        QStringList formFunctions; // imported by the form
        // Looks only at the fields in the form. A date that is left out, such as an automatic one,
        // needs no `toDay` there.
        if (std::ranges::any_of(formFields, [](const QJsonValue& field) { return field[u"isDate"].toBool(); }))
            formFunctions << u"toDay"_s;
        if (hasFormerFields)
            formFunctions << u"isAnyFilled"_s;
        const RecordNaming naming = RecordNaming::of(entity, entities, isOnBoard);
        const QString lower = inLowerCase(entity.name);
        // An entity is counted if it has a yes/no field or a status field, since these divide its
        // records into groups. A chart is also possible with only a suitable value field, so
        // `isCharted` is wider.
        const bool isCounted = !DashboardHints::fieldsOf(entity, Kind::boolean).isEmpty() ||
                               !DashboardHints::statusFields(entity).isEmpty();
        // Only the module's file name changes: a taken "client" would become "client-records". The
        // entity's other names stay as they are.
        const bool isReserved = family.takenNames.contains(lower);
        values << QJsonObject{{u"name"_s, entity.name},
                              {u"lower"_s, lower},
                              {u"label"_s, DisplayName(entity).label},
                              {u"words"_s, DisplayName(entity).words},
                              {u"plural"_s, entity.pluralLabel()},
                              {u"pluralLower"_s, inLowerCase(entity.pluralLabel())},
                              {u"one"_s, isLibraryHook(entity.name) ? entity.name + u"Record"_s : entity.name},
                              {u"many"_s, plurals.last()},
                              {u"module"_s, isReserved ? lower + u"-records"_s : lower},
                              {u"segment"_s, pageOf(entity, hasLogins, hasBoard).sliced(1)},
                              {u"page"_s, pages[entity.name]},
                              {u"endpoint"_s, u'/' + routeOf(entity)},
                              {u"namingFields"_s, inJavaScript(naming.fields)},
                              {u"namesake"_s, naming.nameSource},
                              {u"imports"_s, importsOf(entity, entities)},
                              {u"isOnBoard"_s, isOnBoard},
                              {u"isCounted"_s, isCounted},
                              {u"isCharted"_s, isCounted || DashboardHints::suggestedChartValueField(entity)},
                              {u"hasDates"_s, hasDates},
                              {u"hasFormerFields"_s, hasFormerFields},
                              {u"formFunctions"_s, formFunctions.join(u", ")},
                              {u"fields"_s, fields},
                              {u"formFields"_s, formFields},
                              {u"userLinks"_s, userLinks},
                              {u"ownLists"_s, ownLists},
                              {u"blankPasswords"_s, blankPasswords},
                              {u"firstFields"_s, firstFields}};
    }
    // References copy values such as `endpoint` from other entities, so this can't start until all
    // of them are described. The same index fits both lists because the loop above adds exactly
    // one object per entity.
    for (qsizetype i = 0; i < values.size(); ++i) {
        QJsonObject entity = values[i].toObject();
        entity[u"references"] = referencesOf(entities[i].fields, values);
        // The same three fields as in `firstFields`, so these are the references that those fields
        // need.
        entity[u"firstReferences"] = referencesOf(withoutPasswords(entities[i]).mid(0, 3), values);
        // `toObject` returned a copy, so the changes are lost unless it's written back.
        values[i] = entity;
    }
    return values;
}

QString pluralIdentifier(const EntityDefinition& entity)
{
    // Apostrophes are removed first, so "CD's" becomes "CDs" and isn't split. If the plural equals
    // the name, as with "Sheep", the result is "AllSheep". Otherwise one identifier would mean
    // both a record and the list.
    const QString plural = Identifier::typeFrom(QString(entity.pluralName).remove(u'\'').remove(u'’'));
    return plural.isEmpty() || plural == entity.name ? u"All"_s + entity.name : plural;
}

bool isPassword(const FieldDefinition& field)
{
    // The name is matched as lower-case words, so `motDePasse` is recognized. `\b` keeps "resenha"
    // from matching "senha", and the Unicode option makes accented and Cyrillic letters count as
    // parts of words.
    static const QRegularExpression words(
        u"passwor[dt]|kennwort|mot de passe|contraseña|\\bsenha\\b|wachtwoord|пароль"_s,
        QRegularExpression::UseUnicodePropertiesOption);
    // Only text can be a password. A yes/no field like `hasPassword` is shown as usual.
    return field.type.kind == Kind::string && Identifier::inWords(field.name).toLower().contains(words);
}

DisplayName::DisplayName(const QString& name, const QString& ownLabel)
    : words(Identifier::inWords(name)), label(ownLabel)
{
    // Without a label of its own, the name supplies both forms, and the replacement of signs below
    // is skipped.
    if (label.isEmpty()) {
        label = Identifier::asLabel(name);
        return;
    }
    // Each sign is replaced by the character at the same position in the second string, so both
    // must have the same length. For example, { becomes ( and a backslash becomes a slash.
    constexpr QStringView signs = u"'\"`\\<>{}@",
                          harmless = u"’”’/‹›()＠"; // code and markup would interpret the first set
    for (QChar& character : label) {
        if (const qsizetype sign = signs.indexOf(character); sign >= 0)
            character = harmless[sign];
    }
    // The second letter decides: "Unit price" becomes "unit price" within a sentence, while "ISBN"
    // stays as it is instead of turning into "iSBN".
    const bool isAbbreviation = label.size() > 1 && label[1].isUpper(); // ISBN
    words = isAbbreviation ? label : label.left(1).toLower() + label.mid(1);
}
