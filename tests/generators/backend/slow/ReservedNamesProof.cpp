/*
 * Builds a data model from names that are hard for languages and databases, and proves that a
 * generated service still stores and returns the records. An outline provides clashing, reserved,
 * very long and circular names, and a shared JSON list adds more. Both go into one request, which
 * is run for the framework with each of the databases. The requests to a service build on each
 * other: later ones refer to record 1 of earlier ones, so their order matters.
 */
#include "../../HardNames.h"
#include "EachService.h"
#include "generators/backend/EntityValues.h"
#include "generators/backend/Tables.h"

#include <QUrl>

using namespace Qt::StringLiterals;

void proveReservedNames(BackendFramework framework, const QList<DatabaseType>& databases)
{
    // Some fields differ only in their style, such as dueDate and due_date. "constructor" exists
    // on every ordinary JavaScript object, and xmin is a system column in PostgreSQL. The names
    // with 70 letters exceed the limits of PostgreSQL (63 bytes) and MySQL (64 characters), and
    // the two lists differ only in the last letter, so cutting them off would make them equal.
    QString outline =
        u"DATA MODELS:\n"
        u"- Order: from (string), default (int), dueDate (date), due_date (text), created_at (date), createdAt (date), "
        u"constructor (text, optional), next (Class), items ([Order]), json (int), xmin (int), _id (int, optional), "
        u"orderID (int)\n"
        u"- Class: order (Order), parent (Class)\n- Größe: Maß (int)\n- Index: a (int)\n- OrderItems: a (int)\n"
        u"- SqliteFile: a (int)\n- User: passwordHash (text)\n- Router: a (int)\n- PgType: a (int)\n"
        u"- Long%1: %1a ([Router]), %1b ([Router])\n"_s.arg(QString(70, u'g'));
    // The 40 things form a ring: Thing10 refers to Thing11 and so on, and Thing49 refers to
    // Thing10. No order of creating the tables has each target ready before it's referred to.
    for (int number = 10; number < 50; ++number)
        outline += u"- Thing%1: next (Thing%2)\n"_s.arg(number).arg(number == 49 ? 10 : number + 1);
    CodeGenerationRequest request = BackendJob().request;
    request.approvedEntities = EntityDefinition::parseFromText(outline);
    QList<EntityDefinition> foreign = EntityDefinition::listFrom(Json::parse(HardNames::entities).toArray());
    // The outline already defines Class, and a second one would be a duplicate.
    foreign.removeIf([](const EntityDefinition& entity) { return entity.name == u"Class"; });
    for (EntityDefinition& entity : foreign) {
        // The loop at the end sends just one field per record, which would be refused if others
        // were required.
        for (FieldDefinition& field : entity.fields)
            field.isRequired = false;
    }
    request.approvedEntities += foreign;
    withEachService(framework, databases, request, [&](const ServiceUnderTest& target) {
        // In languages with snake_case keys, two fields can have the same key. Then they're the same field.
        const bool isSnakeCase = traitsOf(target.request.backendFramework).hasSnakeCaseKeys;
        // In snake_case, dueDate and due_date are one key, so only one of them is sent. Each
        // capital letter starts a new word, which turns orderID into order_i_d.
        const QByteArray order =
            R"({"from": "a", "default": 1, "json": 2, "xmin": 3, "due_date": "2024-01-02T00:00:00", )" +
            QByteArray(
                isSnakeCase
                    ? R"("order_i_d": 4})"
                    : R"("orderID": 4, "_id": 5, "dueDate": "2024-01-01T00:00:00", "created_at": "2024-01-03T00:00:00"})");
        const QByteArray size = isSnakeCase ? R"({"maß": 3})" : R"({"Maß": 3})";
        // Order 1 contains itself and class 1 is its own parent. Such references to itself must
        // not prevent a deletion, but the reference from class 1 does: deleting the order gives
        // 409 until the class is gone.
        target.service.expect({
            {"POST /api/order", order, 201, order},
            {"GET /api/order/1", {}, 200, order},
            {"POST /api/class", R"({"order": 1})", 201, R"({"order": 1, "parent": null})"},
            {"PUT /api/order/1", R"({"items": [1]})", 200, R"({"items": [1], "constructor": null})"},
            {"PUT /api/class/1", R"({"parent": 1})", 200, R"({"parent": 1})"},
            {"DELETE /api/order/1", {}, 409, "Class"},
            {"GET /api/order?limit=1", {}, 200, R"([{"items": [1]}])", 1},
            {"DELETE /api/class/1", {}, 200, "null"},
            {"DELETE /api/order/1", {}, 200, "null"},
            {"POST /api/gr%C3%B6%C3%9Fe", size, 201, size},
            {"POST /api/index", R"({"a": 1})", 201, R"({"a": 1})"},
            {"POST /api/orderitems", R"({"a": 1})", 201, R"({"a": 1})"},
            {"POST /api/router", R"({"a": 1})", 201, R"({"a": 1})"},
            {"POST /api/pgtype", R"({"a": 1})", 201, R"({"a": 1})"},
            {"POST /api/thing49", "{}", 201, R"({"next": null})"},
            {"GET /api/users", {}, 200, "[]"},
        });
        for (const EntityDefinition& entity : foreign) {
            const FieldDefinition& field = entity.fields.first();
            // The value has to fit the type of the first field, and everything that isn't a
            // number, boolean or date gets a text. An entity without fields would break the line
            // above.
            const QJsonValue value = field.type.kind == FieldType::Kind::number    ? QJsonValue(3)
                                     : field.type.kind == FieldType::Kind::boolean ? QJsonValue(true)
                                     : field.type.kind == FieldType::Kind::date ? QJsonValue(u"2024-01-01T00:00:00"_s)
                                                                                : QJsonValue(u"a"_s);
            const QByteArray record = Json::compact(QJsonObject{{jsonKey(field.name, target.request), value}});
            const QByteArray path = "/api/" + QUrl::toPercentEncoding(routeOf(entity));
            // The path is percent-encoded because names can have letters outside ASCII. This is
            // the entity's first record, so it's read back with ID 1.
            target.service.expect({{"POST " + path, record, 201, record}, {"GET " + path + "/1", {}, 200, record}});
        }
    });
}
