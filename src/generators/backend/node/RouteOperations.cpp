/*
 * Cuts single route handlers out of replies, judges them, and fills a route file's gaps. The three
 * functions share one table that has, for each operation, a pattern for its `router` call and
 * patterns that show its work in SQL or MongoDB. A handler is first isolated with `handlerIn`,
 * since `isOperationComplete` expects text that starts with the call and ends with it. `completed`
 * looks at the whole file and only asks whether each call is there.
 */
#include "generators/backend/node/RouteOperations.h"

#include "base/Log.h"
#include "codegen/files/replies/CodeParser.h"
#include "generators/backend/node/NodeJSCode.h"

#include <algorithm>
#include <map>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
struct Operation
{
    QRegularExpression call;
    QRegularExpression sqlEvidence;
    QRegularExpression mongoEvidence;
};

// The path goes into the pattern unescaped, so it mustn't have characters with a meaning in
// regular expressions. The evidence may be spread over several lines and in any case, as in
// "SELECT" or "select".
Operation operation(QStringView method, QStringView path, const QString& sql, const QString& mongo)
{
    constexpr auto options = QRegularExpression::CaseInsensitiveOption | QRegularExpression::DotMatchesEverythingOption;
    return {QRegularExpression(uR"(\brouter\.%1\(\s*['"`]%2['"`]\s*,)"_s.arg(method, path)),
            QRegularExpression(sql, options), QRegularExpression(mongo, options)};
}

const Operation& operationNamed(const QString& name)
{
    static const QString parameters = uR"(params\.id|req\.params)"_s;
    // The lookahead finds `req.body` anywhere without moving on, so the insert may come before or
    // after it in the text.
    static const QString withBody = uR"(^(?=.*req\.body).*)"_s;
    // In the pattern for DELETE, the lookbehind skips `router.delete`. Otherwise the call itself
    // would count as proof that something is deleted.
    static const std::map<QString, Operation> operations = {
        {u"GET_ALL"_s, operation(u"get", u"/", u"select"_s, u"find"_s)},
        {u"GET_ONE"_s, operation(u"get", u"/:id", parameters, parameters)},
        {u"POST"_s, operation(u"post", u"/", withBody + u"insert"_s, withBody + uR"((\.create|\.save|insert))"_s)},
        {u"PUT"_s, operation(u"put", u"/:id", u"update"_s, u"update"_s)},
        {u"DELETE"_s, operation(u"delete", u"/:id", uR"((?<!router\.)delete)"_s, uR"((?<!router\.)delete)"_s)},
    };
    // `at` throws for a name that isn't in the table, so the names in the skeleton and here have
    // to agree.
    return operations.at(name);
}
/// Models often use the packages they know best instead of this project's own, and such calls would always fail.
bool bypassesDatabaseModule(const QString& handler, DatabaseType database)
{
    // The result is true for a handler that keeps to the project's own access, and
    // `isOperationComplete` uses it as a rule that has to hold. MongoDB needs a table or
    // collection call. SQL needs `tableOf(` or `getDb()`, and none of the calls that the pattern
    // for its database lists.
    static const QRegularExpression own(uR"(\b(tableOf\(|getDb\(\)))"_s);
    static const QRegularExpression collection(uR"(\btableOf\(|\.collection\()"_s);
    // `Promise.all(` is allowed, but other `.all(` calls aren't. A `prepare` passes for SQLite
    // only if `step`, `getAsObject`, or `run` is called somewhere, too.
    static const QRegularExpression sqlJs(uR"((?<!Promise)\.all\(|\b(getDb\(\)|db)\.(get|query|execute)\()"
                                          uR"(|\A(?=.*\.prepare\()(?!.*\.(step|getAsObject|run)\())"_s,
                                          QRegularExpression::DotMatchesEverythingOption);
    static const QRegularExpression server(uR"((?<!Promise)\.all\(|\b(getDb\(\)|db)\.(get|prepare|run|exec)\()"_s);
    if (database == DatabaseType::mongodb)
        return handler.contains(collection);
    return handler.contains(own) && !handler.contains(database == DatabaseType::sqlite ? sqlJs : server);
}
} // namespace

QString RouteOperations::handlerIn(const QString& reply, const QString& operation)
{
    // Comments may follow, and then another handler or the export.
    static const QRegularExpression end(uR"((?<=[;)])(\s*+//.*+)*+\s*+(router\.|module\.exports|\z))"_s);
    const qsizetype begin = reply.indexOf(operationNamed(operation).call);
    const QString rest = begin < 0 ? QString() : reply.sliced(begin);
    // If no end is found, `indexOf` gives -1 and `left` then keeps the whole rest. A cut-off
    // handler thus stays visible to the check for truncation.
    return rest.left(rest.indexOf(end));
}

bool RouteOperations::isOperationComplete(const QString& handler, const QString& operation, DatabaseType database)
{
    const Operation& wanted = operationNamed(operation);
    const bool isSql = database != DatabaseType::mongodb;
    // All conditions are evaluated when the array is built, so none may rely on an earlier one.
    // The order only decides which reason is logged.
    const std::pair<bool, QStringView> rules[] = {
        {handler.startsWith(u"router."), u"Isn't this handler"},
        {(handler.endsWith(u");") || handler.endsWith(u"})")) && CodeParser::isCodeComplete(handler), u"Is truncated"},
        {handler.contains(u"res.json") || handler.contains(u"res.status"), u"Doesn't send a response"},
        {NodeJSCode::isValidCodeResponse(handler), u"Is a stub"},
        {handler.contains(isSql ? wanted.sqlEvidence : wanted.mongoEvidence), u"Doesn't perform its operation"},
        {bypassesDatabaseModule(handler, database), u"Uses another package"},
    };
    const auto* broken = std::ranges::find(rules, false, &std::pair<bool, QStringView>::first);
    const bool passes = broken == std::end(rules);
    logLine(passes ? u"✅ [Validation] %1: Passed all checks"_s.arg(operation)
                   : u"⚠️ [Validation] %1: %2"_s.arg(operation, broken->second));
    return passes;
}

std::optional<QString> RouteOperations::completed(QString text, const QList<Gap>& gaps)
{
    const QString exports = u"module.exports"_s;
    if (!text.contains(u"Router("))
        return {};
    // The export has to be there before the loop, which inserts the missing handlers in front of
    // it. Each goes directly before the export, so they keep the order of the gaps.
    if (!text.contains(exports))
        text += u"\n\nmodule.exports = router;\n"_s;
    for (const Gap& gap : gaps) {
        if (text.contains(operationNamed(gap.name).call))
            continue;
        logLine(u"⚠️ [CodeGen] Route file missing patterns: "_s + gap.name);
        if (gap.defaultCode.isEmpty())
            return {};
        text.insert(text.lastIndexOf(exports), gap.defaultCode + u"\n\n"_s);
    }
    return text;
}
