/*
 * Tells where this build looks for updates and with which key, and adds a slash to the site only
 * if it lacks one.
 */
#include "updates/UpdateSource.h"

#include <QUrl>

using namespace Qt::StringLiterals;

UpdateSource UpdateSource::forThisBuild()
{
    return {QString::fromUtf8(QUORIN_SITE), QByteArray::fromBase64(QUORIN_UPDATE_KEY)};
}

bool UpdateSource::exists() const
{
    return !QUrl(site).host().endsWith(u".example"); // nobody can register such a name (RFC 2606)
}

QString UpdateSource::versionURL() const
{
    return site + (site.endsWith(u'/') ? u"version.json"_s : u"/version.json"_s);
}
