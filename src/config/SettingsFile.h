#pragma once

#include <QJsonObject>
#include <QString>
#include <QTimer>

/// The user's settings as one JSON object in a file. Changes are written together a moment later, and by `flush`.
class SettingsFile
{
public:
    explicit SettingsFile(QString path);

    template <typename T> T value(const QString& key, const T& byDefault) const;
    template <typename T> void setValue(const QString& key, const T& value);

    /// Writes what is pending.
    void flush();

private:
    QString m_path;
    QJsonObject m_values;
    QTimer m_pending;
};
