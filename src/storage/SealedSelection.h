#pragma once

#include "storage/SealedTableFormat.h"

#include <functional>
#include <optional>
#include <QJsonObject>
#include <stop_token>

class SqliteDatabase;
class StoreCrypto;

/// The rows of an append-only table that pass a test. It remembers where they lie, not what they hold: a further page
/// opens only its own rows and those that were added since. Whatever fails throws a SqliteError.
class SealedSelection
{
public:
    /// Runs on any thread.
    using Test = std::function<bool(const QJsonObject& content)>;

    explicit SealedSelection(Test test) : m_test(std::move(test)) {}

    bool passes(const QJsonObject& content) const { return m_test(content); }

    /// Tests the rows that it hasn't seen yet, until the stop comes.
    void catchUp(SqliteDatabase& database, const SealedTableFormat& format, StoreCrypto& crypto, std::stop_token stop);

    /// The contents of some of its rows, newest first.
    QList<QJsonObject> read(SqliteDatabase& database, const SealedTableFormat& format, StoreCrypto& crypto,
                            qsizetype limit, qsizetype offset) const;

    qsizetype size() const { return m_places.size(); }
    /// Whether it has met rows that don't open.
    bool hasSkipped() const { return m_hasSkipped; }

private:
    struct Place
    {
        double date;
        qint64 rowId;

        auto operator<=>(const Place&) const = default;
    };

    Test m_test;
    QList<Place> m_places; ///< newest first
    qint64 m_lastRowId = 0;
    bool m_hasSkipped = false;
};
