#pragma once

#include <array>
#include <memory>
#include <optional>
#include <QString>

/// An iCalendar file, or a calendar that passes for one. The calls block, and throw an Error.
class IcsSource
{
public:
    /// By this the text is known to be as it was.
    struct Version
    {
        std::array<qint64, 3> stamp = {};
        bool isWatched = false; ///< its folder hears of every change: it is no link, and has no second name
    };

    static std::unique_ptr<const IcsSource> at(const QString& path);
    explicit IcsSource(const QString& path) : m_path(path) {}
    virtual ~IcsSource() = default;

    virtual bool isReadOnly() const;
    /// Empty where there is none yet.
    virtual QByteArray read() const;
    /// Nothing when it still has this version, which is brought up to date.
    virtual std::optional<QByteArray> readIfChanged(Version& version) const;
    /// With an empty text the file goes.
    virtual void write(const QByteArray& before, const QByteArray& after) const;

protected:
    const QString m_path;
};
