#include "storage/SealedTable.h"

#include "base/Log.h"

#include "base/Error.h"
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
