#pragma once

#include "base/Files.h"
#include "codegen/GenerationRun.h"

/// Runs a step of the part's stack. If its tools change manifests, as `go mod tidy` does, updates the part's `texts`.
/// If somebody edited a manifest before, it isn't read, so that it still counts as edited.
template <typename Result>
Task<Result> runStep(std::shared_ptr<GenerationRun> run, std::shared_ptr<ProjectPart> part,
                     Task<Result> (Stack::*step)(ProjectPart, std::stop_token))
{
    QStringList manifests;
    for (const PlannedFile& file : std::as_const(part->plan)) {
        if (file.role == FileRole::manifest && part->owns(file.path) && !part->isEdited(file.path))
            manifests << file.path;
    }
    Result result = co_await ((*part->stack).*step)(*part, run->stop);
    if (part->stack->traits().changesManifests) {
        for (const QString& path : std::as_const(manifests)) {
            if (const std::optional<QByteArray> text = readFileIfPresent(part->fullPath(path)))
                part->texts[path] = QString::fromUtf8(*text);
        }
    }
    co_return result;
}
