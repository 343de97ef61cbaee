#pragma once

#include "base/Task.h"

#include <QJsonArray>
#include <QJsonObject>
#include <QObject>

/// The user's settings as a JSON object, in a file that only the user can read. Changes are saved together after a
/// moment, or by `flush`.
class SettingsFile : public QObject
{
    Q_OBJECT

public:
    explicit SettingsFile(QString path);

    /// Also returns the default if the stored value has a different type. `T` can be bool, int, double, QString,
    /// QStringList, or QJsonObject.
    template <typename T> T value(const QString& key, const T& byDefault = {}) const;
    template <typename T> void setValue(const QString& key, const T& value);

    bool contains(const QString& key) const { return m_values.contains(key); }
    /// Whether the file has a key that differs from this one in a single character, maybe because of a flipped bit.
    bool hasDamagedKey(const QString& key) const;
    /// Whether the settings started over because their file was damaged, either now or in an earlier session.
    bool wasReset() const;

    /// Saves pending changes. If that fails, they stay pending.
    void flush();

Q_SIGNALS:
    void changed(const QString& key);
    /// Emitted for the first failure, and not again until a save has succeeded.
    void savingFailed(const QString& reason);

private:
    void store(const QString& key, const QJsonValue& value);

    QString m_path;
    QJsonObject m_values;
    SingleShotTimer m_saveTimer;
    bool m_hasUnsavedChanges = false;
    bool m_hasSavingFailed = false;
};

template <typename T> T SettingsFile::value(const QString& key, const T& byDefault) const
{
    const QJsonValue stored = m_values.value(key);
    if constexpr (std::is_same_v<T, bool>)
        return stored.toBool(byDefault);
    else if constexpr (std::is_same_v<T, int>)
        return stored.toInt(byDefault);
    else if constexpr (std::is_same_v<T, double>)
        return stored.toDouble(byDefault);
    else if constexpr (std::is_same_v<T, QString>)
        return stored.toString(byDefault);
    else if constexpr (std::is_same_v<T, QJsonObject>)
        return stored.toObject(byDefault);
    else {
        static_assert(std::is_same_v<T, QStringList>);
        const QStringList texts = stored.toVariant().toStringList();
        return stored == QJsonArray::fromStringList(texts) ? texts : byDefault;
    }
}

template <typename T> void SettingsFile::setValue(const QString& key, const T& value)
{
    if constexpr (std::is_same_v<T, QStringList>)
        store(key, QJsonArray::fromStringList(value));
    else
        store(key, value);
}
