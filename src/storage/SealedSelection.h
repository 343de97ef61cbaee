#pragma once

#include "storage/SealedTableFormat.h"

#include <functional>
#include <optional>
#include <QJsonObject>
#include <stop_token>

class SqliteDatabase;
class StoreCrypto;

/// The rows of an append-only table that pass a test. Only remembers the rows' dates and IDs, not their contents, so
/// showing another page only means decrypting that page and any new rows. Failures are thrown as a SqliteError.
class SealedSelection
{
public:
    /// May be called on any thread.
    using Test = std::function<bool(const QJsonObject& content)>;

    explicit SealedSelection(Test test) : m_test(std::move(test)) {}

    bool passes(const QJsonObject& content) const { return m_test(content); }

    /// Tests any rows that haven't been tested yet, until it's stopped.
    void catchUp(SqliteDatabase& database, const SealedTableFormat& format, StoreCrypto& crypto, std::stop_token stop);

    /// Returns the contents of some of the selected rows, newest first.
    QList<QJsonObject> read(SqliteDatabase& database, const SealedTableFormat& format, StoreCrypto& crypto,
                            qsizetype limit, qsizetype offset) const;

    qsizetype size() const { return m_places.size(); }
    /// Whether there were rows that couldn't be decrypted.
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
