/*
 * Runs the real program on one job and gives access to the project it writes. A test may change
 * `job` first; run() then saves it, starts a local server that answers in place of the model, and
 * waits for the program to end. Afterwards, path() and result() find the written files.
 */
#pragma once

#include "base/Files.h"
#include "base/Json.h"
#include "base/process/Process.h"
#include "codegen/headless/GenerationJob.h"
#include "support/Await.h"
#include "support/HttpServer.h"

#include <QCoreApplication>
#include <QTemporaryDir>

/// Runs an example's job with the built program. The model only writes the README, and the one module of plain HTML
/// that doesn't have a template.
struct ProgramRun
{
    // Deleted together with this object, so whatever is served from it must end first.
    QTemporaryDir folder;
    // path() derives the project's folder from it, so change it before asking for paths.
    QJsonObject job;

    explicit ProgramRun(const QString& example)
        : job(Json::parseObject(readFile(QStringLiteral("examples/%1.json").arg(example))))
    {
    }

    ProcessResult run() const
    {
        using namespace Qt::StringLiterals;
        // Must outlive the program. That holds because await returns only when the process has
        // ended.
        HttpServer model;
        model.answer("/api/tags", R"({"models": [{"name": "coder"}]})");
        model.answer("/api/generate", [](const HttpServer::Request& request) {
            if (request.body.contains("FILE: js/auth/authApi.js"))
                return R"({"response": "import { api } from '../api/client.js';\n\nexport const me = () => api.get('/auth/me');", "done": true})"_ba;
            // Every other prompt gets a refusal, so a file that needed the model's help would end
            // up without usable code and fail the later checks.
            return request.body.contains("Generate a README.md")
                       ? R"({"response": "# Books", "done": true})"_ba
                       : R"({"response": "I'm sorry, but I can't help with that request.", "done": true})"_ba;
        });
        const QString config = folder.filePath(u"job.json"_s);
        writeFile(config, QJsonDocument(job).toJson());
        // The program is found relative to the test's own binary, so this path doesn't depend on
        // the working directory.
        return await(
            runProcess({.program = QCoreApplication::applicationDirPath() + u"/../src/quorin"_s,
                        .arguments = {u"--test-mode"_s, u"--config"_s, config, u"--output-dir"_s, folder.path(),
                                      u"--ollama-url"_s, model.url(), u"--ollama-model"_s, u"coder"_s}},
                       {}, {}));
    }

    /// The path of a file in the project.
    QString path(const QString& file) const { return folder.filePath(GenerationJob::testId(job) + u'/' + file); }
    // Useful only after run().
    QJsonObject result() const { return Json::parseObject(readFile(path(QStringLiteral("result.json")))); }
};
