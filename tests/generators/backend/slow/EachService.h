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

/// Has the job made, installed and started in each language over each database. `.env` is the example with `settings`
/// behind it.
void withEachService(CodeGenerationRequest request, const std::function<void(const ServiceUnderTest&)>& test,
                     const QString& settings = {});
