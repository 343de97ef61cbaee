#pragma once

#include <array>
#include <memory>
#include <optional>
#include <QString>

/// An iCalendar file, or a calendar that is treated like one. The calls block, and throw an Error if they fail.
class IcsSource
{
public:
    /// Identifies a version of the text.
    struct Version
    {
        std::array<qint64, 3> stamp = {};
        bool isWatched = false; ///< its folder reports changes: it isn't a link, and has no other name
    };

    static std::unique_ptr<const IcsSource> at(const QString& path);
    explicit IcsSource(const QString& path) : m_path(path) {}
    virtual ~IcsSource() = default;

    virtual bool isReadOnly() const;
    /// Empty if the file doesn't exist yet.
    virtual QByteArray read() const;
    /// Returns nothing if the text still has this version. Otherwise, updates the version.
    virtual std::optional<QByteArray> readIfChanged(Version& version) const;
    /// Replaces the text `before` with `after`. If `after` is empty, the file is deleted.
    virtual void write(const QByteArray& before, const QByteArray& after) const;

protected:
    const QString m_path;
};
