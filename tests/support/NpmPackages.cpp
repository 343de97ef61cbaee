/*
 * Provides projects with npm packages from a shared folder that is named after the hash of the
 * lock file. Any change to the lock file therefore leads to another folder, which must exist
 * before an object can be constructed.
 */
#include "support/NpmPackages.h"

#include "base/Files.h"

#include <QCryptographicHash>
#include <QFileInfo>
#include <QProcess>

using namespace Qt::StringLiterals;

NpmPackages::NpmPackages(const QString& folder) : m_lockFileText(readFile(folder + u"/package-lock.json"_s))
{
    const QByteArray hash = QCryptographicHash::hash(m_lockFileText, QCryptographicHash::Sha256).toHex();
    m_packageFolder = qEnvironmentVariable("QUORIN_NPM_PACKAGES") + u'/' + QString::fromLatin1(hash);
    if (!QFileInfo::exists(m_packageFolder))
        throw Error(u"The packages of %1 have not been fetched: start the suite with ./test"_s.arg(folder));
}

void NpmPackages::pinIn(const QString& project) const
{
    writeFile(project + u"/package-lock.json"_s, m_lockFileText);
}

void NpmPackages::copyInto(const QString& project) const
{
    pinIn(project);
    // Hard links can't cross file systems. npm would overwrite its list of packages, which is shared with other
    // projects.
    const QString script = uR"((cp -al "$0" "$1" 2>/dev/null || { rm -rf "$1" && cp -a "$0" "$1"; }) && )"
                           uR"(rm -f "$1/.package-lock.json")"_s;
    // The arguments after the script become $0 and $1. The project must not have a node_modules
    // folder yet, or cp would put the copy inside it. If linking fails halfway, the script removes
    // the partial result before it makes a real copy.
    if (QProcess::execute(u"sh"_s, {u"-c"_s, script, modules(), project + u"/node_modules"_s}) != 0)
        throw Error(u"The packages could not be copied into "_s + project);
}
