#pragma once

#include <QString>

/// The packages of a package-lock.json below the folder of a slow suite. They are fetched before the suite begins.
class NpmPackages
{
public:
    /// Takes the lock file's folder, from the root of the repository. Throws an Error when they haven't been fetched.
    explicit NpmPackages(const QString& folder);

    /// Lays the lock file into a project, whose own `npm install` then finds all it needs without a network.
    void pinIn(const QString& project) const;
    /// The same, with a `node_modules` of hard links, which leaves that installation nothing to do.
    void copyInto(const QString& project) const;
    /// The full path of an installed `node_modules`, for projects to link to. All runs share it, so nothing may change
    /// it.
    QString modules() const { return m_installed + QStringLiteral("/node_modules"); }

private:
    QByteArray m_lock;
    QString m_installed;
};
