#include "platform/linux/x11/X11Offer.h"

#include "platform/linux/x11/X11Connection.h"
#include "platform/linux/x11/X11Selection.h"

#include <QAbstractNativeEventFilter>
#include <QCoreApplication>
#include <QFileInfo>
#include <QWidget>

using namespace Qt::StringLiterals;

namespace {
/// Records which window asks for what Quorin has put on the clipboard, because Qt doesn't report that.
class Requests : public QAbstractNativeEventFilter
{
public:
    Requests() { qApp->installNativeEventFilter(this); }

    xcb_selection_request_event_t newest{};
    int count = 0;

private:
    bool nativeEventFilter(const QByteArray&, void* message, qintptr*) override
    {
        const auto* const event = static_cast<const xcb_generic_event_t*>(message);
        if ((event->response_type & 0x7f) == XCB_SELECTION_REQUEST) {
            newest = *reinterpret_cast<const xcb_selection_request_event_t*>(event);
            ++count;
        }
        return false;
    }
};

Requests& requests()
{
    static auto* const instance = new Requests;
    return *instance;
}

/// The name of the executable file of this window's program. Empty if it can't be determined.
QString executableOf(xcb_window_t window)
{
    return QFileInfo(QFileInfo(u"/proc/%1/exe"_s.arg(X11Selection::processOf(window))).symLinkTarget()).fileName();
}
} // namespace

bool X11Offer::mayBeFrom(xcb_window_t target, xcb_window_t requestor)
{
    // In a Wayland session, the desktop passes on requests from programs that the X server doesn't know.
    constexpr xcb_window_t lastX11Window = 0x1fffffff;
    X11Connection& server = X11Connection::shared();
    if (target > lastX11Window)
        target = server.number(server.root(), "_NET_SUPPORTING_WM_CHECK").value_or(XCB_NONE);
    // Simple window managers don't say which window is active.
    if (target == XCB_NONE || X11Selection::belongToSameProgram(requestor, target))
        return true;
    // Wine sends the request from another process, which may be 64-bit even if the
    // application is 32-bit.
    const QString asking = executableOf(requestor).remove(u"64"_s);
    const QString pasting = executableOf(target).remove(u"64"_s);
    return asking.isEmpty() || pasting.isEmpty() || asking == pasting;
}

X11Offer::X11Offer(const Pasteboard::Contents& contents, std::shared_ptr<Paste> paste) : m_paste(std::move(paste))
{
    requests();
    for (const auto& [format, data] : contents.asKeyValueRange())
        setData(format, data);
}

QStringList X11Offer::formats() const
{
    const QStringList formats = QMimeData::formats();
    if (formats.size() != 1)
        s_lastListed = std::chrono::steady_clock::now();
    return formats;
}

QVariant X11Offer::retrieveData(const QString& format, QMetaType type) const
{
    // Qt calls this several times per request, so compare counts. Quorin's own windows don't ask the X server.
    const Requests& asked = requests();
    const bool isFromChromium = asked.newest.property == X11Connection::shared().atom("CHROME_SELECTION");
    const bool isNewRequest = std::exchange(m_lastRequest, asked.count) != asked.count;
    // Ignore Quorin's own requests, because their connections are gone a moment later.
    if (isNewRequest && X11Selection::processOf(asked.newest.requestor) != QCoreApplication::applicationPid())
        Q_EMIT requested(asked.newest.requestor, isFromChromium);
    if (QWidget::find(m_paste->target) ||
        (m_paste->lastRequest != asked.count && mayBeFrom(m_paste->target, asked.newest.requestor))) {
        ++m_paste->readCount;
        m_paste->lastRead = std::chrono::steady_clock::now();
        m_paste->lastRequest = asked.count;
        m_paste->isFromChromium = isFromChromium;
    }
    return QMimeData::retrieveData(format, type);
}
