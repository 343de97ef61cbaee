#include "storage/SealedTable.h"

#include "base/Log.h"
#include "storage/SqliteError.h"

#include <algorithm>
#include <numeric>
#include <QJsonDocument>
#include <QPointer>

using namespace Qt::StringLiterals;

namespace {
struct OpenedRows
{
    QList<SealedRow> rows;
    QStringList unopened;
};

bool isNewer(const SealedRow& row, const SealedRow& other)
{
    return row.dates.first() > other.dates.first();
}

OpenedRows openAll(StoreCrypto crypto, const QList<SealedBox>& boxes)
{
    OpenedRows opened;
    for (const SealedBox& box : boxes) {
        const QUuid id = QUuid::fromString(box.id);
        const std::optional<QJsonObject> content = crypto.decryptObject(box.data);
        if (!id.isNull() && content)
            opened.rows.append({id, box.dates, *content});
        else
            opened.unopened.append(box.id);
    }
    std::ranges::sort(opened.rows, isNewer);
    return opened;
}

QString textOf(const QUuid& id)
{
    return id.toString(QUuid::WithoutBraces).toUpper();
}

std::optional<SealedBox> seal(StoreCrypto& crypto, const SealedRow& row)
{
    const auto data = crypto.encrypt(QJsonDocument(row.content).toJson(QJsonDocument::Compact));
    return data ? std::optional(SealedBox{textOf(row.id), row.dates, *data}) : std::nullopt;
}

QList<SealedTable*>& openTables()
{
    static auto* const tables = new QList<SealedTable*>;
    return *tables;
}
} // namespace

SealedTable::SealedTable(const SealedTableFormat& format, const QString& folder, KeychainManager& keychain)
    : m_format(format), m_file(format, folder, [this] { Q_EMIT begunAnew(); }),
      m_crypto(std::make_shared<StoreCrypto>(format.keychainKeyName, format.encryptFailureLabel,
                                             format.decryptFailureLabel, keychain))
{
    m_soon.setSingleShot(true);
    m_soon.setInterval(1s);
    connect(&m_soon, &QTimer::timeout, this, [this] {
        catchUp();
        Q_EMIT changed();
    });
    m_checkpoint.setSingleShot(true);
    connect(&m_checkpoint, &QTimer::timeout, this, [this] { m_file.checkpoint(); });
    openTables().append(this);
    connect(&keychain, &KeychainManager::becameAvailable, this, &SealedTable::tryAgain);
    tryAgain();
}

void SealedTable::tryAgain()
{
    start(unlock(), "unlocking a store");
}

SealedTable::~SealedTable()
{
    openTables().removeOne(this);
}

Task<> SealedTable::whenLoaded(std::chrono::milliseconds limit, std::stop_token stop)
{
    if (!isLoaded() && m_state == StoreState::fine)
        co_await happened(this, &SealedTable::changed, limit, stop);
}

void SealedTable::flushAll()
{
    for (SealedTable* table : QList(openTables()))
        table->flush();
}

Task<> SealedTable::unlock()
{
    const QPointer<SealedTable> self(this);
    const std::shared_ptr<StoreCrypto> crypto = m_crypto; // needed until the wait ends, even when this table is gone
    const bool hadKey = crypto->hasKey();
    co_await crypto->loadEncryptionKey();
    if (!self)
        co_return;
    const bool hasBecomeReadable = !hadKey && crypto->hasKey() && !m_reader; // a reader announces its rows itself
    catchUp();
    if (hasBecomeReadable)
        Q_EMIT changed();
}

void SealedTable::flush()
{
    for (const auto& makeRow : std::exchange(m_sealing, {})) {
        const SealedRow row = (*makeRow)();
        m_waiting.insert(row.id, row);
    }
    catchUp();
    if (!m_waiting.isEmpty())
        logLine(
            u"[Quorin] Failed to save %1: %2 rows are in memory only"_s.arg(m_format.recordName).arg(m_waiting.size()));
    m_file.checkpoint();
}

/// Writes the rows that wait, and reads the table if that is still to be done.
void SealedTable::catchUp()
{
    if (m_crypto->hasKey()) {
        if (m_waiting.size() > 1)
            storeTogether(m_waiting.values());
        // Singly, so that a row that is refused doesn't hold back the others.
        const QList<SealedRow> waiting = m_waiting.values();
        for (const SealedRow& row : waiting)
            store(row);
        m_hasWriteFailed = !m_waiting.isEmpty();
        m_hasReadFailed = false; // until the next reading says otherwise
        start(read(), "reading a store");
    }
    updateState();
}

void SealedTable::updateState()
{
    const StoreState state = !m_crypto->hasKey() ? m_crypto->state()
                             : m_hasWriteFailed  ? StoreState::notSaving
                             : m_hasReadFailed   ? StoreState::unreadable
                                                 : StoreState::fine;
    if (std::exchange(m_state, state) != state)
        Q_EMIT stateChanged();
}

bool SealedTable::write(const SealedRow& row)
{
    m_sealing.remove(row.id);
    m_waiting.insert(row.id, row);
    const bool isStored = store(row);
    if (isStored) {
        catchUp();
    } else if (m_waiting.contains(row.id)) {
        m_hasWriteFailed = true;
        updateState();
    }
    return isStored;
}

void SealedTable::writeSoon(const SealedRow& row)
{
    m_sealing.remove(row.id);
    m_waiting.insert(row.id, row);
    m_soon.start();
}

void SealedTable::storeTogether(const QList<SealedRow>& rows)
{
    QList<SealedBox> boxes;
    for (const SealedRow& row : rows) {
        const std::optional<SealedBox> box = seal(*m_crypto, row);
        if (!box)
            return;
        boxes.append(*box);
    }
    attempt(u"save %1s together"_s.arg(m_format.recordName), [&] {
        m_file.writeAll(boxes);
        for (const SealedRow& row : rows)
            m_waiting.remove(row.id);
    });
}

bool SealedTable::store(const SealedRow& row)
{
    const std::optional<SealedBox> sealed = seal(*m_crypto, row);
    return sealed && attempt((m_format.isAppendOnly ? u"insert "_s : u"save "_s) + m_format.recordName, [&] {
               try {
                   m_file.write(*sealed);
               } catch (const SqliteError& error) {
                   if (error.kind == SqliteError::Kind::duplicate)
                       m_waiting.remove(row.id); // it would be refused for ever
                   throw;
               }
               m_waiting.remove(row.id);
           });
}

Task<> SealedTable::writeLarge(QUuid id, std::function<SealedRow()> makeRow)
{
    const QPointer<SealedTable> self(this);
    const auto version = std::make_shared<std::function<SealedRow()>>(makeRow);
    m_sealing.insert(id, version);
    const auto makeAndSeal = [makeRow, crypto = *m_crypto]() mutable {
        const SealedRow row = makeRow();
        return std::pair(row, crypto.encrypt(QJsonDocument(row.content).toJson(QJsonDocument::Compact)));
    };
    const auto [row, sealed] = co_await onWorker(makeAndSeal);
    if (!self || m_sealing.value(id) != version)
        co_return;
    m_sealing.remove(id);
    m_waiting.insert(id, row);
    if (sealed && attempt(u"save "_s + m_format.recordName, [&] { m_file.write({textOf(id), row.dates, *sealed}); }))
        m_waiting.remove(id);
    catchUp();
}

bool SealedTable::erase(const QUuid& id)
{
    return attemptErasure(u"delete "_s + m_format.recordName, [&] {
        m_file.remove(textOf(id));
        m_waiting.remove(id);
        m_sealing.remove(id);
    });
}

bool SealedTable::eraseAll()
{
    return attemptErasure(u"delete all %1s"_s.arg(m_format.recordName), [&] {
        m_file.removeAll();
        m_waiting.clear();
        m_sealing.clear();
    });
}

bool SealedTable::attemptErasure(const QString& purpose, const std::function<void()>& work)
{
    const bool isErased = attempt(purpose, work);
    if (isErased) {
        ++m_erasures;
        m_checkpoint.start();
    }
    m_hasWriteFailed = !isErased || (m_hasWriteFailed && !m_waiting.isEmpty());
    updateState();
    return isErased;
}

Task<QList<SealedRow>> SealedTable::rows()
{
    const QPointer<SealedTable> self(this);
    QList<SealedRow> rows = (co_await storedRows()).value_or(QList<SealedRow>());
    if (self && !m_waiting.isEmpty()) {
        rows.removeIf([this](const SealedRow& row) { return m_waiting.contains(row.id); });
        rows.append(m_waiting.values());
        std::ranges::sort(rows, isNewer);
    }
    co_return rows;
}

void SealedTable::readOnce(Reader reader)
{
    m_reader = std::move(reader);
    start(read(), "reading a store");
}

Task<> SealedTable::read()
{
    if (!m_reader || m_isReading)
        co_return;
    const QPointer<SealedTable> self(this);
    std::function<void()> take;
    int erasures = 0;
    m_isReading = true;
    do {
        erasures = m_erasures;
        take = co_await storedRecords();
        if (!self)
            co_return;
    } while (erasures != m_erasures); // what was deleted meanwhile would come back
    m_isReading = false;
    if (!take)
        co_return;
    m_reader = nullptr;
    take();
    Q_EMIT changed();
}

/// What `m_reader` has made of the table, or nothing when it can't be read now.
Task<std::function<void()>> SealedTable::storedRecords()
{
    const Reader reader = m_reader;
    std::optional<QList<SealedRow>> rows = co_await storedRows();
    if (!rows)
        co_return std::function<void()>();
    if (rows->size() < 100) // a few milliseconds
        co_return reader(*rows);
    co_return co_await onWorker([reader, rows = *std::exchange(rows, {})]() mutable {
        return reader(std::exchange(rows, {})); // to free them takes long, too
    });
}

/// Nothing when the table can't be read now.
Task<std::optional<QList<SealedRow>>> SealedTable::storedRows()
{
    const QPointer<SealedTable> self(this);
    QList<SealedBox> boxes;
    if (!m_crypto->hasKey())
        co_return std::nullopt;
    m_hasReadFailed = !attempt(u"open %1 database"_s.arg(m_format.databaseName), [&] { boxes = m_file.read(); });
    updateState();
    if (m_hasReadFailed)
        co_return std::nullopt;

    const auto open = [crypto = *m_crypto, boxes] { return openAll(crypto, boxes); };
    const qsizetype size = std::accumulate(boxes.begin(), boxes.end(), qsizetype(0),
                                           [](qsizetype sum, const auto& box) { return sum + box.data.size(); });
    // What takes a few milliseconds is there at once; more would hold up the windows.
    const OpenedRows opened = size < 512 * 1024 ? open() : co_await onWorker(open);
    if (self) {
        if (opened.unopened.size() > m_unopenedRows.size()) // once, not with each reading
            m_crypto->logUnopened(opened.unopened.size());
        m_unopenedRows = opened.unopened;
    }
    co_return opened.rows;
}

bool SealedTable::attempt(const QString& purpose, const std::function<void()>& work)
{
    try {
        work();
        return true;
    } catch (const Error& error) {
        logLine(u"%1 Failed to %2: %3"_s.arg(m_format.logPrefix, purpose, error.message()));
        return false;
    }
}
