/*
 * Judges by typical JavaScript words whether a reply is code, a loose test that needs just one
 * match, and rejects placeholders.
 */
#include "generators/backend/node/NodeJSCode.h"

#include "codegen/files/replies/CodeParser.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

bool NodeJSCode::isValidCodeResponse(const QString& reply)
{
    static const QRegularExpression code(
        uR"((import|export|const|function|class) |require\(|module\.exports|(router|app)\.)"_s);
    return reply.contains(code) && CodeParser::placeholder(reply, u"//"_s).isEmpty();
}
