#include "updates/UpdateSource.h"

using namespace Qt::StringLiterals;

UpdateSource UpdateSource::ofThisBuild()
{
    return {QString::fromUtf8(QUORIN_SITE), QByteArray::fromBase64(QUORIN_UPDATE_KEY)};
}

QString UpdateSource::versionURL() const
{
    return site + (site.endsWith(u'/') ? u"version.json"_s : u"/version.json"_s);
}
