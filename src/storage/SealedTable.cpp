/*
 * Connects a table's encrypted file with its key, and sums up their condition in one state. A
 * loaded key leads to `catchUp`, which writes pending rows and then starts `read`; this gets the
 * rows through `storedRows` and `readFile`, often on a worker thread, and hands them to the reader
 * from `readOnce`. Raising `m_revision` makes a running read start over, and `updateState` has to
 * follow changes to the failure flags and the lists of locked and damaged rows. A QPointer shows
 * after a wait whether the table still exists.
 */
#include "storage/SealedTable.h"

#include "base/Error.h"
#include "base/Log.h"
#include "base/text/UuidText.h"
#include "storage/SqliteError.h"

#include <algorithm>
#include <malloc.h>
#include <QPointer>

using namespace Qt::StringLiterals;

namespace {
QList<SealedTable*>& openTables()
{
    static auto* const tables = new QList<SealedTable*>;
    return *tables;
}
} // namespace

SealedTable::SealedTable(const SealedTableFormat& format, const QString& folder, KeychainManager& keychain)
    : m_keychain(keychain), m_format(format), m_file(format, folder, [this] { Q_EMIT fileRestored(); }),
      m_crypto(std::make_shared<StoreCrypto>(format.keychainKeyName, format.encryptFailureLabel,
                                             format.decryptFailureLabel, keychain)),
      m_writer(m_format, m_file, *m_crypto)
{
    m_writeTimer.setInterval(1s);
    connect(&m_writeTimer, &QTimer::timeout, this, [this] {
        catchUp();
        Q_EMIT changed();
    });
    m_retryTimer.setInterval(m_format.retryPause);
    connect(&m_checkpointTimer, &QTimer::timeout, this, [this] {
        if (!m_isReading) // or it would wait for the worker
            m_file.checkpoint();
    });
    openTables().append(this);
    // Also used for retries: `loadKey` ends with `catchUp`, so pending rows are written and an
    // unread table is read even if the key was already there.
    const auto open = [this] { start(loadKey(), "unlocking a store"); };
    connect(&keychain, &KeychainManager::becameAvailable, this, open);
    connect(&m_retryTimer, &QTimer::timeout, this, open);
    open();
}

void SealedTable::tryAgain()
{
    // Unlocking the keyring only helps if there's no key or if rows need another one. Otherwise,
    // it's enough to repeat the writing and reading.
    const bool needsKey = !m_crypto->hasKey() || m_state == StoreState::otherKey;
    start(needsKey ? askForKey() : loadKey(), "unlocking a store");
}

Task<> SealedTable::askForKey()
{
    const QPointer<SealedTable> self(this);
    co_await m_keychain.unlock();
    if (self)
        co_await loadKey(); // needed if the keyring was already unlocked
}

SealedTable::~SealedTable()
{
    openTables().removeOne(this);
}

Task<> SealedTable::whenLoaded(std::chrono::milliseconds limit, std::stop_token stop)
{
    if (!isLoaded() &&
        (m_state == StoreState::fine || m_state == StoreState::otherKey || m_state == StoreState::incomplete))
        co_await happened(this, &SealedTable::changed, limit, stop);
}

void SealedTable::flushAll()
{
    for (SealedTable* table : QList(openTables()))
        table->flush();
}

Task<> SealedTable::loadKey()
{
    const QPointer<SealedTable> self(this);
    const std::shared_ptr<StoreCrypto> crypto = m_crypto; // needed until the wait ends, even if this table is deleted
    const bool hadKey = crypto->hasKey();
    // If the look into the file fails, this stays true, and the key is loaded as if there were
    // rows that depend on it.
    bool hasRows = true;
    if (!hadKey)
        m_file.attempt(u"look into %1 database"_s.arg(m_format.databaseName), [&] { hasRows = m_file.hasRows(); });
    co_await crypto->loadEncryptionKey(hasRows);
    if (!self)
        co_return;
    m_hasSearchedForKeys = false;
    // These rows may be readable now. Clearing `m_isRead` lets `catchUp` start a read, and the new
    // revision makes one that's already running start over.
    if (!m_lockedRows.isEmpty()) {
        m_isRead = false;
        ++m_revision;
    }
    const bool isNowReadable = !hadKey && crypto->hasKey() && !m_reader; // if there's a reader, `read` sends the signal
    catchUp();
    if (isNowReadable)
        Q_EMIT changed();
}

void SealedTable::flush()
{
    m_writer.finishLargeRows();
    catchUp();
    if (!m_writer.pendingRows().isEmpty())
        logLine(u"Failed to save %1: %2 rows are in memory only"_s.arg(m_format.recordName)
                    .arg(m_writer.pendingRows().size()));
    m_file.checkpoint();
}

/// Writes pending rows, and reads the table unless it has already been read.
void SealedTable::catchUp()
{
    // Without a key, nothing can be encrypted or decrypted, so the rows stay pending and the flags
    // keep their values.
    if (m_crypto->hasKey()) {
        m_writer.writePending();
        m_hasWriteFailed = !m_writer.pendingRows().isEmpty();
        m_hasReadFailed = false; // log the next failure again
        start(read(), "reading a store");
    }
    updateState();
}

void SealedTable::updateState()
{
    // If the key couldn't be saved, the disk may have been full.
    const bool mayRecover = m_crypto->hasKey() || m_crypto->state() == StoreState::keyNotSaved;
    // Repeats only failed writes, and only if another try can help. A running timer isn't started
    // again, because frequent calls would keep putting off the retry.
    if (!m_hasWriteFailed || !mayRecover)
        m_retryTimer.stop();
    else if (!m_retryTimer.isActive())
        m_retryTimer.start();
    const bool isDamaged = !m_damagedRows.isEmpty() || m_file.hasDamagedCopy();
    // The first condition that applies hides the ones after it. With a failed write and two
    // damaged rows, this gives `notSaving`, and once the write has succeeded, `incomplete`.
    const StoreState state = !m_crypto->hasKey()       ? m_crypto->state()
                             : m_hasWriteFailed        ? StoreState::notSaving
                             : m_hasReadFailed         ? StoreState::unreadable
                             : isDamaged               ? StoreState::incomplete
                             : !m_lockedRows.isEmpty() ? StoreState::otherKey
                                                       : StoreState::fine;
    if (std::exchange(m_state, state) != state)
        Q_EMIT stateChanged();
}

bool SealedTable::write(const SealedRow& row)
{
    forgetSkippedRow(row.id);
    const bool wasWritten = m_writer.write(row);
    if (wasWritten) {
        catchUp();
    } else if (m_writer.pendingRows().contains(row.id)) {
        // Only set for a row that waits for another attempt. One that was refused without becoming
        // pending leaves the state as it was.
        m_hasWriteFailed = true;
        updateState();
    }
    return wasWritten;
}

void SealedTable::writeSoon(const SealedRow& row)
{
    forgetSkippedRow(row.id);
    m_writer.setPending(row);
    // Starts the second anew if the timer is already running. Rows saved at 0, 0.6 and 1.2 seconds
    // are written together at about 2.2 seconds, unless something else writes them first.
    m_writeTimer.start();
}

Task<> SealedTable::writeLarge(QUuid id, std::function<SealedRow()> makeRow)
{
    if (co_await m_writer.writeLarge(id, makeRow))
        catchUp();
}

bool SealedTable::eraseAll()
{
    const bool isErased = m_writer.eraseAll();
    if (isErased) {
        m_lockedRows.clear();
        m_damagedRows.clear();
    }
    return updateAfterErasing(isErased);
}

bool SealedTable::updateAfterErasing(bool isErased)
{
    if (isErased) {
        ++m_revision;
        m_checkpointTimer.start();
    }
    // A failed deletion is treated like a failed write. After a successful one, an earlier failure
    // only remains if rows are still pending, and rows that just wait for the timer don't count as
    // a failure.
    m_hasWriteFailed = !isErased || (m_hasWriteFailed && !m_writer.pendingRows().isEmpty());
    updateState();
    return isErased;
}

Task<QList<SealedRow>> SealedTable::rows()
{
    const QHash<QUuid, SealedRow> pending = m_writer.pendingRows(); // they may be written while the file is being read
    QList<SealedRow> rows = (co_await storedRows()).value_or(QList<SealedRow>());
    if (!pending.isEmpty()) {
        rows.removeIf([&](const SealedRow& row) { return pending.contains(row.id); });
        rows.append(pending.values());
        std::ranges::sort(rows, isNewer);
    }
    co_return rows;
}

void SealedTable::addDamagedRows(const QStringList& ids)
{
    m_damagedRows += ids;
    updateState();
}

void SealedTable::forgetSkippedRow(const QUuid& id)
{
    m_lockedRows.removeOne(uuidText(id));
    m_damagedRows.removeOne(uuidText(id));
}

void SealedTable::discardMissing()
{
    // Rows that need another key are only marked and stay in the file, while damaged ones are
    // removed from it. If that fails, the list is kept, and so the problem is still reported.
    if (m_state == StoreState::otherKey) {
        if (m_file.attempt(u"put %1s aside"_s.arg(m_format.recordName), [this] { m_file.ignoreRows(m_lockedRows); }))
            m_lockedRows.clear();
    } else if (m_file.attempt(u"discard damaged %1s"_s.arg(m_format.recordName),
                              [this] { m_file.discardDamaged(m_damagedRows); })) {
        m_damagedRows.clear();
    }
    updateState();
}

// The reader may run on a worker thread, so it mustn't touch the table. The function it returns
// may, because `read` calls it only while the table exists.
void SealedTable::readOnce(Reader reader)
{
    m_reader = std::move(reader);
    start(read(), "reading a store");
}

Task<> SealedTable::read()
{
    if (isLoaded() || m_isReading)
        co_return;
    const QPointer<SealedTable> self(this);
    std::function<void()> storeRecords;
    const int firstRevision = m_revision;
    int revision = 0;
    m_isReading = true;
    do {
        revision = m_revision;
        storeRecords = co_await storedRecords();
        if (!self)
            co_return;
    } while (revision != m_revision); // otherwise, deleted rows would return and new ones would be missing
    m_isReading = false;
    // The timer's checkpoint is skipped during a read, so the one for rows deleted meanwhile may
    // still be due.
    if (revision != firstRevision)
        m_checkpointTimer.start();
    if (!storeRecords)
        co_return;
    m_isRead = true;
    storeRecords();
    Q_EMIT changed();
}

/// Runs `m_reader` on the stored rows, and returns the function that it creates. Returns nothing if the table can't be
/// read right now.
Task<std::function<void()>> SealedTable::storedRecords()
{
    const Reader reader = m_reader;
    std::optional<QList<SealedRow>> rows = co_await storedRows();
    if (!rows)
        co_return std::function<void()>();
    if (rows->size() < 100) // takes a few milliseconds
        co_return reader(*rows);
    co_return co_await onWorker([reader, rows = *std::exchange(rows, {})]() mutable {
        const auto returnMemory = qScopeGuard([] { malloc_trim(0); }); // or the heap keeps several times their size
        return reader(std::exchange(rows, {})); // freeing the rows takes a while, too, so do it here
    });
}

/// Runs the function with a connection of its own, because the main thread may be writing. Unless that's quick, it runs
/// on a worker thread. Returns nothing if the file can't be read right now.
template <typename Read>
Task<std::optional<std::invoke_result_t<Read, SqliteDatabase&>>> SealedTable::readFile(Read read, bool isQuick)
{
    const QPointer<SealedTable> self(this);
    const SealedTableFormat format = m_format;
    std::optional<std::invoke_result_t<Read, SqliteDatabase&>> result;
    bool isDamaged = false;
    try {
        auto work = [path = m_file.prepare(), read]() mutable {
            SqliteDatabase database(path);
            return read(database);
        };
        if (isQuick)
            result = work();
        else
            result = co_await onWorker(work);
    } catch (const Error& error) {
        const auto* const reported = dynamic_cast<const SqliteError*>(&error);
        isDamaged = reported && reported->kind == SqliteError::Kind::damaged;
        logLine(u"%1 Failed to open %2 database: %3"_s.arg(format.logPrefix, format.databaseName, error.message()));
    }
    // `work` used a copy of `read`, so the second attempt on the replaced file starts with
    // unchanged captures.
    if (isDamaged && self &&
        m_file.attempt(u"restore %1 database"_s.arg(format.databaseName), [&] { m_file.restore(); }))
        co_return co_await readFile(read, isQuick);
    if (self) {
        m_hasReadFailed = !result;
        updateState();
    }
    co_return result;
}

/// Returns nothing if the table can't be read right now.
Task<std::optional<QList<SealedRow>>> SealedTable::storedRows()
{
    if (!m_crypto->hasKey())
        co_return std::nullopt;
    const QPointer<SealedTable> self(this);
    const auto open = [format = m_format, crypto = *m_crypto](SqliteDatabase& database) mutable {
        return openAll(crypto, SealedFile::read(database, format));
    };
    const std::optional<OpenedRows> opened = co_await readFile(open, m_file.isSmall());
    if (!opened)
        co_return std::nullopt;
    if (self) {
        QStringList locked;
        for (const SealedBox& box : opened->unopened) {
            // Ignored rows don't affect the state, but they're still passed to `resealRows`, in
            // case their key turns up.
            if (!box.isIgnored)
                locked.append(box.id);
        }
        if (locked.size() + opened->damaged.size() >
            m_lockedRows.size() + m_damagedRows.size()) // only log this once, not every time
            m_crypto->logUnreadableRows(locked.size() + opened->damaged.size());
        m_lockedRows = locked;
        m_damagedRows = opened->damaged;
        updateState();
        // The flag is set before the search starts, because `resealRows` reads the table again,
        // and rows that are still locked would start one search after another. `loadKey` clears
        // it.
        if (!opened->unopened.isEmpty() && !std::exchange(m_hasSearchedForKeys, true))
            start(resealRows(opened->unopened), "looking for another key of a store");
    }
    co_return opened->rows;
}

/// Another desktop may use a different keyring, and have created a second key there. Rows that need that key are
/// encrypted again with the current one.
Task<> SealedTable::resealRows(QList<SealedBox> boxes)
{
    const QPointer<SealedTable> self(this);
    const std::shared_ptr<StoreCrypto> crypto = m_crypto;
    QList<QByteArray> locked;
    // Keeps the order of `boxes`, because `replace` takes the results as a parallel list.
    for (const SealedBox& box : boxes)
        locked.append(box.data);
    const QList<QByteArray> resealed = co_await crypto->reseal(locked);
    const bool hasOpened = std::ranges::any_of(resealed, [](const QByteArray& box) { return !box.isEmpty(); });
    if (!self || !hasOpened ||
        !m_file.attempt(u"take over %1s"_s.arg(m_format.recordName), [&] { m_file.replace(boxes, resealed); }))
        co_return;
    // Both are needed before `read`: it does nothing for a table that counts as read, and a read
    // that's already running has to drop the old contents.
    ++m_revision;
    m_isRead = false;
    co_await read();
}

Task<SealedTable::Slice> SealedTable::slice(std::shared_ptr<SealedSelection> selection, qsizetype limit,
                                            qsizetype offset, std::stop_token stop)
{
    QList<SealedRow> pending = m_writer.pendingRows().values();
    pending.removeIf([&](const SealedRow& row) { return !selection->passes(row.content); });
    std::ranges::sort(pending, isNewer);
    QList<QJsonObject> contents;
    for (const SealedRow& row : pending.mid(offset, limit))
        contents.append(row.content);

    // Pending rows come first, and the file fills the rest of the page. With 3 pending matches, a
    // limit of 10 and an offset of 2, one pending row is shown and up to 9 stored ones are read
    // from offset 0. At offset 13, up to 10 are read from offset 10.
    const Slice stored =
        co_await storedSlice(selection, limit - contents.size(), std::max<qsizetype>(0, offset - pending.size()), stop);
    co_return Slice{contents + stored.contents, pending.size() + stored.totalCount};
}

/// Returns an empty slice if the table can't be read right now.
Task<SealedTable::Slice> SealedTable::storedSlice(std::shared_ptr<SealedSelection> selection, qsizetype limit,
                                                  qsizetype offset, std::stop_token stop)
{
    if (!m_crypto->hasKey())
        co_return Slice{};
    const QPointer<SealedTable> self(this);
    // The worker extends a copy of the selection. The original is only replaced after success, so
    // a failed read leaves it as it was.
    const auto read = [format = m_format, crypto = *m_crypto, rows = *selection, limit, offset,
                       stop](SqliteDatabase& database) mutable {
        rows.catchUp(database, format, crypto, stop);
        return std::pair(rows, Slice{rows.read(database, format, crypto, limit, offset), rows.size()});
    };
    const auto found = co_await readFile(read);
    if (!found)
        co_return Slice{};
    *selection = found->first;
    // This reads the whole table, so it's not repeated once a search has been started.
    if (self && selection->hasSkippedRows() && !m_hasSearchedForKeys)
        co_await storedRows(); // finds out why rows were skipped, and looks for another key
    co_return found->second;
}
