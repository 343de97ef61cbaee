#pragma once

#include <QJsonArray>
#include <QJsonObject>
#include <QObject>
#include <QTimer>

/// The user's settings as one JSON object in a file that only the user can read. Changes are written together a moment
/// later, and by `flush`.
class SettingsFile : public QObject
{
    Q_OBJECT

public:
    explicit SettingsFile(QString path);

    /// The default also stands for a value of another type. `T` is bool, int, double, QString, QStringList or
    /// QJsonObject.
    template <typename T> T value(const QString& key, const T& byDefault = {}) const;
    template <typename T> void setValue(const QString& key, const T& value);

    bool contains(const QString& key) const { return m_values.contains(key); }
    /// Whether a value lies under this key with one character changed, as a flipped bit leaves it.
    bool hasDamagedKey(const QString& key) const;
    /// Whether these settings were begun anew, in this run or an earlier one, because their file was damaged.
    bool isBegunAnew() const;

    /// Writes what is pending. What can't be written stays pending.
    void flush();

Q_SIGNALS:
    void changed(const QString& key);
    /// Not repeated until a write has succeeded.
    void savingFailed(const QString& reason);

private:
    void store(const QString& key, const QJsonValue& value);

    QString m_path;
    QJsonObject m_values;
    QTimer m_pending;
    bool m_isChanged = false;
    bool m_isFailing = false;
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
