/*
 * Looks for the language's keyword first, then for a view without content. The first fault found
 * is logged and fails the reply.
 */
#include "generators/mobile/repair/ReplyCheck.h"

#include "base/Log.h"

using namespace Qt::StringLiterals;

bool ReplyCheck::passes(const QString& code) const
{
    QString fault;
    if (!code.contains(keyword))
        fault = u"%1 file has no recognizable %1 code"_s.arg(language);
    else if (code.contains(view) && !code.contains(content))
        fault = emptyView;
    else
        return true;
    logLine(u"⚠️ [%1] %2"_s.arg(logTag, fault));
    return false;
}
