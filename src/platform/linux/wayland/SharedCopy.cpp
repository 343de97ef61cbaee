/*
 * Reads what other programs have copied or selected, through X11 on GNOME and through
 * `DataControl` elsewhere.
 */
#include "platform/linux/wayland/SharedCopy.h"

#include "platform/linux/Session.h"
#include "platform/linux/wayland/DataControl.h"
#include "platform/linux/x11/X11ClipboardReader.h"

bool SharedCopy::isReportedByX11()
{
    return session() == Session::gnome;
}

Task<std::optional<SharedCopy::Formats>> SharedCopy::read(const char* selection, Choice choose)
{
    // Use a worker, so that waiting for the other program doesn't block this thread.
    if (isReportedByX11())
        co_return co_await onWorker([selection, choose] { return readSelection(selection, choose); });
    co_return co_await DataControl::shared().read(selection, choose);
}
