#pragma once

#include "../BackendJob.h"
#include "DatabaseServer.h"
#include "RunningService.h"

/// A generated service that runs, with a new database.
struct ServiceUnderTest
{
    const CodeGenerationRequest& request;
    RunningService& service;
    DatabaseServer* database; ///< none for SQLite

    QString path(const QString& file) const { return request.outputPath + u'/' + file; }
};

/// Has the job made, installed and started in this language over each database. `.env` is the example with `settings`
/// behind it.
void withEachService(BackendFramework framework, CodeGenerationRequest request,
                     const std::function<void(const ServiceUnderTest&)>& test, const QString& settings = {});

// What is proved of every language. Each takes minutes on a busy machine, so each has a suite for each language.
void proveServiceContract(BackendFramework framework);
void proveLoginContract(BackendFramework framework);
void proveReservedNames(BackendFramework framework);
