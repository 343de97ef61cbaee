/*
 * Adapts the general backend steps to Express projects: which files are written in pieces, how a
 * cut-off reply is continued, which replies are refused, and how the finished folder is installed
 * and checked. Splitting is left to NodeJSPieces. In `accept`, a reply that passes the rules here
 * still has to pass those of BackendStack.
 */
#include "generators/backend/node/NodeJSStack.h"

#include "base/Files.h"
#include "base/Json.h"
#include "generators/backend/BackendTemplates.h"
#include "generators/backend/node/NodeJSCode.h"
#include "generators/backend/node/NodeJSPieces.h"
#include "generators/Npm.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

bool NodeJSStack::shouldDecomposeFile(const PlannedFile& file, bool isSmallModel) const
{
    return isSmallModel && request().appType == AppType::backendOnly &&
           NodeJSPieces::getDecomposableFileType(file) != NodeJSPieces::DecomposableFileType::none;
}

std::optional<Decomposition> NodeJSStack::decomposition(const PlannedFile& file, const ProjectPart& part) const
{
    return NodeJSPieces::decomposition(design(), file, part);
}

QString NodeJSStack::continuationPrompt(const PlannedFile& file, const QString& code) const
{
    if (!file.path.endsWith(u".js"))
        return Stack::continuationPrompt(file, code);
    // The prompt quotes only the last 40 lines, so it doesn't grow with the length of the code
    // written so far.
    return BackendTemplates::fill(request(), u"prompts/continuation.txt"_s,
                                  {{u"path"_s, file.path}, {u"end"_s, code.section(u'\n', -40)}});
}

std::optional<QString> NodeJSStack::accept(const PlannedFile& file, QString reply, const QString& before) const
{
    static const QRegularExpression script(uR"(\.[jt]sx?$)"_s);
    if (file.path.contains(script) && !NodeJSCode::isValidCodeResponse(reply))
        return {};
    // The server wouldn't start if a route exported nothing.
    if (file.role == FileRole::route && !reply.contains(u"module.exports"))
        return {};
    // The manifest has to be JSON with a text as its name, so prose or a fragment of the file is
    // refused here.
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
    // Everything after `--` reaches the script as an argument, so node can't take a file's path
    // for one of its own options.
    return runCheckScript(QStringList{u"node"_s, u"--eval"_s, script, u"--"_s} + part.texts.keys(), part.folder, stop);
}
