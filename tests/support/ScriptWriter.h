/*
 * Imitates a language model whose behavior depends on the model's name. The constructor defines a
 * model list and a function that answers each generation request. That function records the
 * requested model and lets reply() choose a text from the model and the prompt. No state is kept
 * between requests: a repair is recognized by its prompt alone.
 */
#pragma once

#include "base/Json.h"
#include "support/HttpServer.h"

#include <QJsonArray>

/// An Ollama server that writes Bash scripts. The model "good" succeeds immediately, "sloppy" needs a repair, "broken"
/// never gets the syntax right, and "chatty" doesn't write any code.
struct ScriptWriter
{
    static constexpr char script[] = "#!/bin/bash\nset -e\n\nmain() {\n    for name in \"$@\"; do\n"
                                     "        echo \"Hello, $name\"\n    done\n}\n\nmain \"$@\"";
    static constexpr char chatter[] = "<h1>Sorry</h1> I can't help: the connection was refused.";

    HttpServer server;
    QStringList requestedModels = {}; ///< the model in each request

    explicit ScriptWriter(const QStringList& models = {QStringLiteral("good"), QStringLiteral("sloppy"),
                                                       QStringLiteral("broken"), QStringLiteral("chatty")})
    {
        QJsonArray entries;
        for (const QString& model : models)
            entries.append(QJsonObject{{QStringLiteral("name"), model}});
        server.answer("/api/tags", Json::compact(QJsonObject{{QStringLiteral("models"), entries}}));
        // The function keeps a pointer to this object, so the object must stay where it was
        // constructed.
        server.answer("/api/generate", [this](const HttpServer::Request& request) {
            const QJsonObject body = Json::parseObject(request.body);
            requestedModels << body.value(u"model").toString();
            const QString text =
                QString::fromUtf8(reply(requestedModels.last().section(u':', 0, 0), body.value(u"prompt").toString()));
            return Json::compact(QJsonObject{{QStringLiteral("response"), text}, {QStringLiteral("done"), true}});
        });
    }

private:
    static QByteArray reply(const QString& model, const QString& prompt)
    {
        // These beginnings must match the prompts of the program. They are checked before the
        // model, so even "chatty" and "broken" give proper analyses and READMEs.
        if (prompt.startsWith(u"You are analyzing requirements"))
            return "It greets each of its arguments.";
        if (prompt.startsWith(u"Write a README"))
            return "# Greeter\n\nIt greets each of its arguments, one on each line.";
        if (model == u"chatty")
            return chatter;
        const bool isRepair = prompt.contains(u"syntax error near");
        const bool isFaulty = model == u"broken" || (model == u"sloppy" && !isRepair);
        // The stray parenthesis after "done" is a syntax error in Bash. "sloppy" writes it until a
        // prompt quotes such an error, and then returns the intact script.
        return isFaulty ? QByteArray(script).replace("    done\n", "    done )\n") : script;
    }
};
