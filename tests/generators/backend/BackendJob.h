#pragma once

#include "base/Files.h"
#include "base/Json.h"
#include "codegen/CodeGenerationService.h"
#include "codegen/headless/GenerationJob.h"
#include "codegen/ScriptedGeneration.h"
#include "generators/Stacks.h"
#include "support/Await.h"

#include <QTemporaryDir>

/// Runs an example's job in its own folder. The model chooses its answers by words in the prompt.
struct BackendJob
{
    QTemporaryDir folder;
    CodeGenerationRequest request;
    /// Pairs of words and replies. The model gives the first reply whose words are in the prompt, and then removes it,
    /// unless it's the last one with these words. If there's none, the model refuses.
    QList<std::pair<QString, QString>> replies;
    std::shared_ptr<ScriptedModel> model = std::make_shared<ScriptedModel>([this] { return AIReply{answer()}; });
    std::shared_ptr<ScriptedDelegate> delegate = std::make_shared<ScriptedDelegate>();
    std::shared_ptr<ProjectDesign> design;
    QMap<QString, QByteArray> earlierFileHashes = {}; ///< like those in a GenerationRun

    explicit BackendJob(const QString& example = QStringLiteral("backend-entities"))
        : request(GenerationJob::request(Json::parseObject(readFile(QStringLiteral("examples/%1.json").arg(example)))))
    {
        request.outputPath = folder.path();
    }

    /// Uses the stacks from the table, unless a test has its own.
    GenerationStats generate(const std::function<Stacks(std::shared_ptr<const ProjectDesign>)>& stacks = stacksFor)
    {
        design = std::make_shared<ProjectDesign>(request);
        const auto run = std::make_shared<GenerationRun>(design, model, delegate);
        run->earlierFileHashes = earlierFileHashes;
        await(generateApp(run, stacks(design)));
        return run->stats;
    }

    std::string text(const QString& path) const { return readFile(folder.filePath(path)).toStdString(); }
    std::string log() const { return delegate->log.join(u'\n').toStdString(); }

private:
    QString answer()
    {
        const auto reply = std::ranges::find_if(
            replies, [&](const auto& reply) { return model->prompts.last().contains(reply.first); });
        if (reply == replies.end())
            return QStringLiteral("I'm sorry, but I can't help with that request.");
        const auto [phrase, text] = *reply;
        if (std::ranges::count(replies, phrase, &std::pair<QString, QString>::first) > 1)
            replies.erase(reply);
        return text;
    }
};
