#pragma once

#include "../BackendJob.h"
#include "DatabaseServer.h"
#include "RunningService.h"

/// A running generated service with a new database.
struct ServiceUnderTest
{
    const CodeGenerationRequest& request;
    RunningService& service;
    DatabaseServer* database; ///< null for SQLite

    QString path(const QString& file) const { return request.outputPath + u'/' + file; }
};

inline const QList<DatabaseType> everyDatabase = {DatabaseType::sqlite, DatabaseType::mysql, DatabaseType::postgres,
                                                  DatabaseType::mongodb};

/// Generates, installs, and starts the job's service in this language, once for each of the databases. Its `.env` is
/// the example file followed by `settings`.
void withEachService(BackendFramework framework, const QList<DatabaseType>& databases, CodeGenerationRequest request,
                     const std::function<void(const ServiceUnderTest&)>& test, const QString& settings = {});

// What must be true in every language. Each of these takes minutes on a busy computer, so every language has a suite
// for each of them. Java is the slowest, so its suites divide up the databases.
void proveServiceContract(BackendFramework framework, const QList<DatabaseType>& databases = everyDatabase);
void proveLoginContract(BackendFramework framework, const QList<DatabaseType>& databases = everyDatabase);
void proveReservedNames(BackendFramework framework, const QList<DatabaseType>& databases = everyDatabase);
