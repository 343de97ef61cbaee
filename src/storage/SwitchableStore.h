#pragma once

#include "base/Log.h"
#include "storage/SealedStore.h"

#include <QJsonArray>

/// Records that can be turned on and off, such as policies. Each has `createdAt` and `updatedAt`, which are the table's
/// dates, and is stored as the JSON from `toJson`.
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

    /// Saves the organization's records. Turns off and unlocks those that the organization has withdrawn. If `read`
    /// throws a JsonError for a record, logs `errorText` with the record's number.
    void applyManaged(const QJsonArray& managed, Record (*read)(QJsonObject), const QString& errorText)
    {
        QList<QUuid> ids;
        for (qsizetype index = 0; index < managed.size(); ++index) {
            try {
                Record record = read(managed[index].toObject());
                for (const QString& key : managed[index].toObject().keys()) {
                    if (!record.toJson().contains(key)) // probably misspelled
                        logLine(
                            QStringLiteral("\"%1\" in the organization's \"%2\" has no effect").arg(key, record.name));
                }
                if (const std::optional<Record> stored = this->find(record.id))
                    record.createdAt = stored->createdAt;
                this->save(record);
                ids.append(record.id);
            } catch (const JsonError&) {
                logLine(errorText.arg(index + 1));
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
