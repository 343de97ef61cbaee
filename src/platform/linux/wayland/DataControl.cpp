/*
 * Follows the clipboard and the primary selection through a compositor's data-control protocol,
 * and reads their contents on request. An offer is first announced, then lists its formats, and
 * only then becomes the copy or the selection, so `handle` collects formats by offer before it
 * decides what an offer means. Signals start once the offers that already existed have been
 * reported. `read` uses the offers that `handle` has stored, and lets workers wait for the
 * programs that supply the data.
 */
#include "platform/linux/wayland/DataControl.h"

#include "base/Log.h"

#include <fcntl.h>
#include <poll.h>
#include <QDeadlineTimer>
#include <QScopeGuard>
#include <QSettings>
#include <QStandardPaths>
#include <unistd.h>

using namespace Qt::StringLiterals;

namespace {
// The numbers are positions in the protocols' descriptions. The protocols only differ in their names.
enum ManagerRequest : quint16 { getDataDevice = 1 };
enum DeviceEvent : quint16 { dataOffer, selection, finished, primarySelection };
enum OfferRequest : quint16 { receive, destroy };

/// When a program has dropped its selection, Plasma's clipboard manager offers the last copy as the selection, with
/// this label. It does the same with an empty clipboard.
const QString filledInFormat = u"application/x-kde-onlyReplaceEmpty"_s;
/// Plasma's clipboard manager gives this label to text that it copies because it was selected.
const QString selectionSyncFormat = u"application/x-kde-syncselection"_s;

/// Clipboard managers take 1 to 65 ms, and no user selects text that quickly.
constexpr auto managerDelay = 200ms;

/// Plasma's option "Keep the selection and clipboard the same". A copy that it turns into the selection has no label.
bool isClipboardSynced()
{
    const QString file = QStandardPaths::locate(QStandardPaths::GenericConfigLocation, u"klipperrc"_s);
    return QSettings(file, QSettings::IniFormat).value(u"SyncClipboards"_s).toBool();
}

/// Returns nothing if the program takes too long.
std::optional<QByteArray> readAll(int descriptor)
{
    const QDeadlineTimer limit(2s);
    QByteArray data;
    pollfd source{.fd = descriptor, .events = POLLIN, .revents = 0};
    // Each wait gets only what is left of the limit: if 1.5 s have passed, the next one lasts at
    // most 500 ms.
    while (const int state = poll(&source, 1, int(limit.remainingTime()))) {
        if (state < 0) // a signal has interrupted it
            continue;
        char piece[65536];
        const ssize_t size = ::read(descriptor, piece, sizeof piece);
        if (size <= 0)
            return data;
        data.append(piece, size);
    }
    return std::nullopt;
}
} // namespace

DataControl& DataControl::shared()
{
    static auto* const instance = new DataControl;
    return *instance;
}

DataControl::DataControl()
{
    connect(&m_compositor, &WaylandConnection::ready, this, &DataControl::startListening);
    connect(&m_compositor, &WaylandConnection::received, this, &DataControl::handle);
}

void DataControl::startListening()
{
    // Object numbers only have a meaning within one connection, so old offers are dropped here
    // without sending `destroy`.
    m_formats.clear();
    m_copyOffer = m_selectionOffer = 0;
    m_isListed = false;
    WaylandConnection::Object manager = m_compositor.bind("ext_data_control_manager_v1");
    if (!manager.id)
        manager = m_compositor.bind("zwlr_data_control_manager_v1", 2); // the first version doesn't report selections
    if (!manager.id)
        return logLine(u"The compositor doesn't report what other programs copy"_s);
    const WaylandConnection::Object seat = m_compositor.bind("wl_seat");
    m_device = m_compositor.newId();
    m_compositor.send(manager.id, getDataDevice,
                      WaylandConnection::number(m_device) + WaylandConnection::number(seat.id));
    // The compositor handles requests in order, so this is answered after the events that the new
    // device causes for existing offers.
    m_listingSync = m_compositor.sync();
}

void DataControl::handle(quint32 object, quint16 event, const QByteArray& arguments)
{
    const quint32 offer = WaylandConnection::numberAt(arguments, 0);
    if (object == m_device && event == dataOffer) {
        // The empty entry is what lets the branch for formats below recognize the offer's own
        // events.
        m_formats.insert(offer, {});
    } else if (object == m_device && event == selection) {
        forget(std::exchange(m_copyOffer, offer));
        m_lastCopyTime = std::chrono::steady_clock::now();
        // The signal gets the old value. If the clipboard starts empty, a filled-in copy emits
        // true and leaves the flag set, the first real copy emits true and clears it, and later
        // copies emit false.
        if (offer && m_isListed)
            Q_EMIT copied(std::exchange(m_isUnused, m_isUnused && isFilledIn(offer)));
    } else if (object == m_device && event == primarySelection) {
        const bool isEmpty = !offer || isFilledIn(offer);
        // This has to be decided before `forget` is called, which removes the formats that
        // `isCopy` compares.
        const bool isByUser = !isEmpty && !isCopy(offer);
        forget(std::exchange(m_selectionOffer, isByUser ? offer : 0));
        if (!isByUser)
            forget(offer);
        if (isByUser && m_isListed)
            Q_EMIT selected();
        else if (!isByUser && !isEmpty)
            Q_EMIT replaced();
    } else if (m_formats.contains(object)) {
        m_formats[object] << QString::fromUtf8(WaylandConnection::textAt(arguments, 0));
    } else if (object == m_listingSync) {
        m_isListed = true;
        m_isUnused = !m_copyOffer || isFilledIn(m_copyOffer);
    }
}

bool DataControl::isFilledIn(quint32 offer) const
{
    return m_formats.value(offer).contains(filledInFormat);
}

bool DataControl::isCopy(quint32 offer) const
{
    const auto formats = [this](quint32 offered) {
        const QStringList list = m_formats.value(offered);
        return QSet(list.begin(), list.end());
    };
    // The formats are compared as sets, so their order doesn't matter. With the same formats, a
    // selection 65 ms after a copy can be the clipboard manager's, but one after 250 ms is the
    // user's. The setting is checked last because that takes a look at a file.
    return std::chrono::steady_clock::now() < m_lastCopyTime + managerDelay && formats(offer) == formats(m_copyOffer) &&
           isClipboardSynced();
}

Pasteboard::Contents DataControl::besideSelection(Pasteboard::Contents contents) const
{
    if (m_selectionOffer && !contents.isEmpty() && isClipboardSynced())
        contents.insert(selectionSyncFormat, "1");
    return contents;
}

void DataControl::forget(quint32 offer)
{
    // Offer 0 and offers that were already forgotten have no entry, so `destroy` is sent at most
    // once for each offer.
    if (m_formats.remove(offer))
        m_compositor.send(offer, destroy);
}

Task<std::optional<SharedCopy::Formats>> DataControl::read(const char* selection, SharedCopy::Choice choose)
{
    if (!co_await m_compositor.caughtUp() || !m_isListed)
        co_return std::nullopt;
    const quint32 offer = QByteArrayView(selection) == "PRIMARY" ? m_selectionOffer : m_copyOffer;
    QStringList offered = m_formats.value(offer);
    // These labels are notes from the clipboard manager rather than contents, so `choose` doesn't
    // get to see them.
    offered.removeIf([](const QString& format) { return format == filledInFormat || format == selectionSyncFormat; });
    const QStringList formats = choose(offered);
    std::vector<Task<std::optional<QByteArray>>> answers; // read at the same time
    for (const QString& format : formats) {
        int ends[2];
        if (pipe2(ends, O_CLOEXEC) != 0)
            co_return std::nullopt;
        // The other program writes to this end of the pipe. Our copy is closed right afterwards,
        // because `readAll` can't see the end of the data while a writing end is still open.
        m_compositor.send(offer, receive, WaylandConnection::text(format.toUtf8()), ends[1]);
        ::close(ends[1]);
        answers.push_back(onWorker([source = ends[0]] {
            const auto atEnd = qScopeGuard([source] { ::close(source); });
            return readAll(source);
        }));
    }
    SharedCopy::Formats read;
    bool isComplete = true;
    // The answers are in the order of `formats`. The loop goes on after a failure, but a single
    // format that took too long makes the whole result empty.
    for (size_t i = 0; i < answers.size(); ++i) {
        const std::optional<QByteArray> data = co_await std::move(answers[i]);
        isComplete = isComplete && data;
        read.insert(formats[qsizetype(i)], data.value_or(QByteArray()));
    }
    co_return isComplete ? std::optional(read) : std::nullopt;
}
