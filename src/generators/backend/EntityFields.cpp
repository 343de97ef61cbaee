/*
 * Works out the JavaScript types of fields from SQL, bullets or the design's entities.
 * parseEntityFields reads tables first and tries bullets only if no table gave a column; columnsOf
 * and jsType do the work for one table and one type word. entityFields asks its sources in turn
 * and stops at the first that yields anything.
 */
#include "generators/backend/EntityFields.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
constexpr auto options = QRegularExpression::CaseInsensitiveOption | QRegularExpression::UseUnicodePropertiesOption;

QString jsType(const QString& word)
{
    static const QRegularExpression number(u"^(number|integer|(small|big)?int|real|float|double|decimal|numeric)$"_s,
                                           options);
    static const QRegularExpression boolean(u"^bool(ean)?$"_s, options);
    return word.contains(number) ? u"number"_s : word.contains(boolean) ? u"boolean"_s : u"string"_s;
}

QMap<QString, QString> columnsOf(const QString& body)
{
    // The word boundary keeps a column such as check_date, while a piece that begins with the word
    // CHECK or PRIMARY is passed over.
    static const QRegularExpression column(
        uR"(^\s*(?!(?:PRIMARY|FOREIGN|UNIQUE|CHECK|CONSTRAINT)\b)["`\[]?(\w+)["`\]]?\s+(\S+))"_s, options);
    QMap<QString, QString> columns;
    for (const QString& piece : body.split(u',')) {
        if (const QRegularExpressionMatch match = column.match(piece); match.hasMatch())
            columns[match.captured(1).toLower()] = jsType(match.captured(2));
    }
    // The names are in lower case by now, so ID and Created_At go too. A table with no other
    // columns ends up empty, and parseEntityFields skips it.
    for (const QString& everywhere : {u"id"_s, u"created_at"_s, u"updated_at"_s})
        columns.remove(everywhere);
    return columns;
}
} // namespace

EntityFields parseEntityFields(const QString& text)
{
    // The body ends at the first ");", so the bracket in "VARCHAR(255)," doesn't cut it short.
    static const QRegularExpression table(
        uR"(CREATE\s+TABLE\s+(?:IF\s+NOT\s+EXISTS\s+)?["`\[]?(\w+)["`\]]?\s*\(([\s\S]*?)\);)"_s, options);
    static const QRegularExpression bullet(uR"([-•]\s*(\w+)\s*[:(]\s*(string|number|integer|boolean|text|int))"_s,
                                           options);
    EntityFields entities;
    for (const QRegularExpressionMatch& match : table.globalMatch(text)) {
        const QString name = match.captured(1);
        if (const QMap<QString, QString> columns = columnsOf(match.captured(2)); !columns.isEmpty())
            entities[name.first(1).toUpper() + name.sliced(1).toLower()] = columns;
    }
    if (!entities.isEmpty())
        return entities;
    for (const QRegularExpressionMatch& match : bullet.globalMatch(text))
        entities[u"Entity"_s][match.captured(1).toLower()] = jsType(match.captured(2));
    return entities;
}

EntityFields entityFields(const ProjectDesign& design, const ProjectPart& part)
{
    EntityFields fields;
    // A later schema is read only while the earlier ones gave no fields.
    for (const PlannedFile& file : part.plan) {
        if (file.role == FileRole::schema && fields.isEmpty())
            fields = parseEntityFields(part.texts.value(file.path));
    }
    if (!fields.isEmpty())
        return fields;
    for (const EntityDefinition& entity : design.entities) {
        for (const FieldDefinition& field : entity.fields)
            fields[entity.name][field.name] = field.type.jsType();
    }
    for (const QString& text : {design.modelDesign, design.architecture}) {
        if (fields.isEmpty())
            fields = parseEntityFields(text);
    }
    return fields;
}
