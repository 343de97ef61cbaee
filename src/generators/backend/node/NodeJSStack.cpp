#include "generators/backend/node/NodeJSStack.h"

#include "base/Files.h"
#include "base/Json.h"
#include "generators/backend/BackendTemplates.h"
#include "generators/Npm.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
bool isValidCodeResponse(const QString& reply)
{
    static const QRegularExpression code(
        uR"((import|export|const|function|class) |require\(|module\.exports|(router|app)\.)"_s);
    static const QRegularExpression stub(
        uR"(// (implement|add code here|add implementation|todo:|(your )?code here|\.\.\.|logic here)|/\* (todo|implement) \*/)"_s,
        QRegularExpression::CaseInsensitiveOption);
    return reply.contains(code) && !reply.contains(stub);
}
} // namespace

QString NodeJSStack::continuationPrompt(const PlannedFile& file, const QString& code) const
{
    if (!file.path.endsWith(u".js"))
        return Stack::continuationPrompt(file, code);
    return BackendTemplates::fill(request(), u"prompts/continuation.txt"_s,
                                  {{u"path"_s, file.path}, {u"end"_s, code.section(u'\n', -40)}});
}

std::optional<QString> NodeJSStack::accept(const PlannedFile& file, QString reply, const QString& before) const
{
    static const QRegularExpression script(uR"(\.[jt]sx?$)"_s);
    if (file.path.contains(script) && !isValidCodeResponse(reply))
        return {};
    // The server wouldn't start with routes that export nothing.
    if (file.role == FileRole::route && !reply.contains(u"module.exports"))
        return {};
    if (file.role == FileRole::manifest && !Json::parse(reply.toUtf8())[u"name"].isString())
        return {};
    return BackendStack::accept(file, reply, before);
}

Task<BuildResult> NodeJSStack::install(ProjectPart part, std::stop_token stop)
{
    return Npm::install(part.folder, stop);
}

Task<BuildResult> NodeJSStack::check(ProjectPart part, std::stop_token stop)
{
    const QString script = QString::fromUtf8(readFile(u":/generators/backend/node/check.js"_s));
    return runCheckScript(QStringList{u"node"_s, u"--eval"_s, script, u"--"_s} + part.texts.keys(), part.folder, stop);
}
