#include "generators/backend/node/NodeJSCode.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

bool NodeJSCode::isValidCodeResponse(const QString& reply)
{
    static const QRegularExpression code(
        uR"((import|export|const|function|class) |require\(|module\.exports|(router|app)\.)"_s);
    static const QRegularExpression stub(
        uR"(// (implement|add code here|add implementation|todo:|(your )?code here|\.\.\.|logic here)|/\* (todo|implement) \*/)"_s,
        QRegularExpression::CaseInsensitiveOption);
    return reply.contains(code) && !reply.contains(stub);
}
