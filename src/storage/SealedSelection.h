#pragma once

#include "storage/SealedTableFormat.h"

#include <functional>
#include <QJsonObject>
#include <stop_token>

class SqliteDatabase;
class StoreCrypto;

/// The rows of an append-only table that pass a test. Only remembers the rows' dates and IDs, not their contents, so
/// showing another page only means decrypting that page and any new rows. Failures are thrown as a SqliteError.
class SealedSelection
{
public:
    /// Decides which rows are selected. May be called on any thread.
    using Test = std::function<bool(const QJsonObject& content)>;

    explicit SealedSelection(Test test) : m_test(std::move(test)) {}

    bool passes(const QJsonObject& content) const { return m_test(content); }

    /// Tests any rows that haven't been tested yet, until it's stopped.
    void catchUp(SqliteDatabase& database, const SealedTableFormat& format, StoreCrypto& crypto, std::stop_token stop);

    /// Returns the contents of some of the selected rows, newest first.
    QList<QJsonObject> read(SqliteDatabase& database, const SealedTableFormat& format, StoreCrypto& crypto,
                            qsizetype limit, qsizetype offset) const;

    qsizetype size() const { return m_matches.size(); }
    bool hasSkippedRows() const { return m_hasSkippedRows; }

private:
    struct Match
    {
        double date;
        qint64 rowId;

        auto operator<=>(const Match&) const = default;
    };

    Test m_test;
    QList<Match> m_matches; ///< newest first
    qint64 m_lastRowId = 0;
    bool m_hasSkippedRows = false;
};
