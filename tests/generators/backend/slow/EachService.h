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

inline const QList<DatabaseType> everyDatabase = {DatabaseType::sqlite, DatabaseType::mysql, DatabaseType::postgres,
                                                  DatabaseType::mongodb};

/// Has the job made, installed and started in this language over each of the databases. `.env` is the example with
/// `settings` behind it.
void withEachService(BackendFramework framework, const QList<DatabaseType>& databases, CodeGenerationRequest request,
                     const std::function<void(const ServiceUnderTest&)>& test, const QString& settings = {});

// What is proved of every language. Each takes minutes on a busy machine, so each has a suite for each language. Java
// takes the longest, so its suites share out the databases.
void proveServiceContract(BackendFramework framework, const QList<DatabaseType>& databases = everyDatabase);
void proveLoginContract(BackendFramework framework, const QList<DatabaseType>& databases = everyDatabase);
void proveReservedNames(BackendFramework framework, const QList<DatabaseType>& databases = everyDatabase);
