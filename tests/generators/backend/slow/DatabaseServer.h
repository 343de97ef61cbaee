#pragma once

#include "base/process/Process.h"
#include "generators/backend/Backends.h"
#include "ListeningProcess.h"
#include "support/NpmPackages.h"

#include <QRegularExpression>
#include <QTemporaryDir>

inline const QString nodePackages = QStringLiteral("tests/generators/backend/slow/node");

/// PostgreSQL, MariaDB, or a stand-in for MongoDB, with its own data. Its port is different from those of the
/// computer's own servers.
class DatabaseServer
{
public:
    explicit DatabaseServer(DatabaseType type) : m_database(traitsOf(type)) { start(); }
    ~DatabaseServer() { stop(); }

    void start()
    {
        m_process.start();
        const ProcessCommand ask{QStringLiteral("pg_isready"),
                                 {QStringLiteral("--host=127.0.0.1"), QStringLiteral("--port=%1").arg(m_port)}};
        if (m_database.type == DatabaseType::postgres) // it accepts connections before it's ready
            EXPECT_TRUE(waitUntil([&] { return await(runProcess(ask)).succeeded(); }));
    }

    /// PostgreSQL's child processes have their own process groups, and only PostgreSQL itself can end them.
    void stop() { m_process.kill(m_database.type == DatabaseType::postgres ? SIGINT : SIGKILL); }

    /// The line for `.env` from the README, but with another port and password, and a database that doesn't exist yet.
    QString settingForNewDatabase()
    {
        return QString(m_database.setting.toString() + u'=' + m_database.exampleUrl.toString())
            .replace(QStringLiteral("%1"), QStringLiteral("myapp"))
            .replace(QRegularExpression(QStringLiteral(":\\d+/myapp_db")),
                     QStringLiteral(":%1/shelf-%2").arg(m_port).arg(++m_databases))
            .replace(QStringLiteral("mint_velvet42"), password);
    }

    /// The same for Spring Boot, which needs an existing database if it uses PostgreSQL.
    QString springSetting() const
    {
        const QString address = m_database.type == DatabaseType::mysql
                                    ? QStringLiteral("mysql://localhost:%1/shelf?createDatabaseIfNotExist=true")
                                    : QStringLiteral("postgresql://localhost:%1/postgres");
        return QStringLiteral("spring.datasource.url=jdbc:%1\nDB_USER=myapp_user\nDB_PASSWORD=%2")
            .arg(address.arg(m_port), password);
    }

    int port() const { return m_port; }

    static inline const QString password = QStringLiteral("p@ss/w@rd:/?%");

private:
    ProcessCommand command() const
    {
        const QString here = QStringLiteral("tests/generators/backend/slow/");
        const QString port = QString::number(m_port);
        if (m_database.isSql)
            return {here + QStringLiteral("database-server"),
                    {m_database.folder.toString(), port, m_folder.path(), password}};
        return {.program = QStringLiteral("node"),
                .arguments = {here + QStringLiteral("mongo-stand-in.js"), port},
                .environment = {{QStringLiteral("NODE_PATH"), NpmPackages(nodePackages).modules()}}};
    }

    const DatabaseTraits& m_database;
    const int m_port = 15000 + int(m_database.type);
    int m_databases = 0;
    const QTemporaryDir m_folder{QStringLiteral("/tmp/quorin-database-XXXXXX")}; ///< any user can access this folder
    ListeningProcess m_process{command(), m_port};
};
