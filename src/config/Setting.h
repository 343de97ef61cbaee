#pragma once

#include "config/SettingsFile.h"

#include <functional>

/// One stored value of `Settings`: its key, its default, and the signal that announces a change, if others depend on
/// it. A missing or mistyped stored value reads as the default.
template <typename T> class Setting
{
public:
    template <typename Owner>
    Setting(Owner* owner, const char* key, T byDefault, void (Owner::*changed)() = nullptr)
        : m_file(owner->file()), m_key(QLatin1String(key)), m_default(std::move(byDefault))
    {
        if (changed)
            m_announce = std::bind_front(changed, owner);
    }

    T operator()() const { return m_file.value(m_key, m_default); }
    /// False while the default stands in for a value that nobody has chosen.
    bool isStored() const { return m_file.contains(m_key); }

    /// Stores the value, then announces it once.
    void set(const T& value)
    {
        m_file.setValue(m_key, value);
        if (m_announce)
            m_announce();
    }

    /// Calls the function after each change, as long as the context lives.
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
    std::function<void()> m_announce;
};
