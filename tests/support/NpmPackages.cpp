#include "support/NpmPackages.h"

#include "base/Files.h"

#include <QCryptographicHash>
#include <QFileInfo>

using namespace Qt::StringLiterals;

NpmPackages::NpmPackages(const QString& folder) : m_lock(readFile(folder + u"/package-lock.json"_s))
{
    const QByteArray hash = QCryptographicHash::hash(m_lock, QCryptographicHash::Sha256).toHex();
    m_installed = qEnvironmentVariable("QUORIN_NPM_PACKAGES") + u'/' + QString::fromLatin1(hash);
    if (!QFileInfo::exists(m_installed))
        throw Error(u"The packages of %1 have not been fetched: start the suite with ./test"_s.arg(folder));
}

void NpmPackages::pinIn(const QString& project) const
{
    writeFile(project + u"/package-lock.json"_s, m_lock);
}
