#pragma once

#include "base/Log.h"
#include "storage/SealedStore.h"

#include <QJsonArray>

/// Records that are switched on and off, such as policies. Each has `createdAt` and `updatedAt`, which are the table's
/// dates, and is sealed as its `toJson` and `fromJson` say.
template <typename Record, bool Record::* isOn> class SwitchableStore : public SealedStore<Record>
{
protected:
    SwitchableStore(const SealedTableFormat& table, const QString& folder, KeychainManager& keychain)
        : SealedStore<Record>({.table = table, .toRow = toRow, .fromRow = fromRow}, folder, keychain)
    {
    }

    QList<Record> switchedOn() const
    {
        QList<Record> found = this->records();
        found.removeIf([](const Record& record) { return !(record.*isOn); });
        return found;
    }

    void setSwitch(const QUuid& id, bool on)
    {
        this->update(id, [on](Record& record) {
            record.*isOn = on;
            record.updatedAt = QDateTime::currentDateTimeUtc();
        });
    }

    /// Saves the organisation's records, and switches off and unlocks those that it has withdrawn. For one that `read`
    /// refuses with a JsonError, `complaint` is logged with its number.
    void impose(const QJsonArray& imposed, Record (*read)(QJsonObject), const QString& complaint)
    {
        QList<QUuid> ids;
        for (qsizetype index = 0; index < imposed.size(); ++index) {
            try {
                Record record = read(imposed[index].toObject());
                if (const std::optional<Record> stored = this->find(record.id))
                    record.createdAt = stored->createdAt;
                this->save(record);
                ids.append(record.id);
            } catch (const JsonError&) {
                logLine(complaint.arg(index + 1));
            }
        }
        for (Record record : this->records()) {
            if (record.isEnterpriseLocked && !ids.contains(record.id)) {
                record.isEnterpriseLocked = record.*isOn = false;
                this->save(record);
            }
        }
    }

private:
    static SealedRow toRow(const Record& record)
    {
        return {record.id, {record.createdAt, record.updatedAt}, record.toJson()};
    }

    static Record fromRow(const SealedRow& row) { return Record::fromJson(row.content); }
};
