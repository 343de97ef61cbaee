#pragma once

#include "config/SettingsFile.h"

#include <functional>

/// A stored value in `Settings`: its key, its default, and the signal for changes, if anything depends on it. If the
/// stored value is missing or has the wrong type, returns the default.
template <typename T> class Setting
{
public:
    template <typename Owner>
    Setting(Owner* owner, const char* key, T byDefault, void (Owner::*changed)() = nullptr)
        : m_file(owner->file()), m_key(QLatin1String(key)), m_default(std::move(byDefault))
    {
        if (changed)
            m_emitChanged = std::bind_front(changed, owner);
    }

    T operator()() const { return m_file.value(m_key, m_default); }
    /// Returns false if the value is only the default, and nobody has chosen it.
    bool isStored() const { return m_file.contains(m_key); }

    /// Stores the value, and then sends the signal once.
    void set(const T& value)
    {
        m_file.setValue(m_key, value);
        if (m_emitChanged)
            m_emitChanged();
    }

    /// Calls the function after each change until `context` is deleted.
    template <typename Function> void whenChanged(QObject* context, Function function) const
    {
        QObject::connect(&m_file, &SettingsFile::changed, context, [key = m_key, function](const QString& changed) {
            if (changed == key)
                function();
        });
    }

private:
    SettingsFile& m_file;
    QString m_key;
    T m_default;
    std::function<void()> m_emitChanged;
};
