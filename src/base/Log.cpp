/*
 * Logs at info level, under a category taken from the caller's source path.
 */
#include "base/Log.h"

#include <QLoggingCategory>

using namespace Qt::StringLiterals;

void logLine(const QString& line, std::source_location caller)
{
    // The last "/src/" counts: "/src/app/src/chat/A.cpp" gives "chat".
    const QString area = QString::fromUtf8(caller.file_name()).section(u"/src/"_s, -1).section(u'/', 0, 0);
    const QByteArray name = "quorin." + area.toLatin1();
    const QLoggingCategory category(name.constData());
    qCInfo(category).noquote() << line;
}
