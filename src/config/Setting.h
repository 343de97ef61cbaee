#pragma once

#include "config/SettingsFile.h"

/// One stored value of `Settings`: its key, its default, and the signal that announces a change, if others depend on
/// it. A missing or mistyped stored value reads as the default.
template <typename T> class Setting
{
public:
    using Announce = std::function<void()>;

    Setting(SettingsFile& file, const char* key, T byDefault, Announce announce = {})
        : m_file(file), m_key(QLatin1String(key)), m_default(std::move(byDefault)), m_announce(std::move(announce))
    {
    }

    T operator()() const { return m_file.value(m_key, m_default); }

    /// Stores the value, then announces it once.
    void set(const T& value)
    {
        m_file.setValue(m_key, value);
        if (m_announce)
            m_announce();
    }

private:
    SettingsFile& m_file;
    QString m_key;
    T m_default;
    Announce m_announce;
};
