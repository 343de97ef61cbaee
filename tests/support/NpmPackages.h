#pragma once

#include <QString>

/// The packages from a package-lock.json in a slow suite's folder. They're downloaded before the suite begins.
class NpmPackages
{
public:
    /// Takes the lock file's folder in the repository. Throws an Error if the packages haven't been downloaded.
    explicit NpmPackages(const QString& folder);

    /// Copies the lock file into a project, so that `npm install` finds everything it needs there without a network.
    void pinIn(const QString& project) const;
    /// Also creates a `node_modules` folder with hard links, so that there's nothing left to install.
    void copyInto(const QString& project) const;
    /// The full path of the installed `node_modules` folder, which projects can link to. Don't change anything in it,
    /// because all runs share it.
    QString modules() const { return m_packageFolder + QStringLiteral("/node_modules"); }

private:
    QByteArray m_lockFileText;
    QString m_packageFolder;
};
