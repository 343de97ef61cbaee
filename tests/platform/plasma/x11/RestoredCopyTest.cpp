#include "platform/linux/SharedCopy.h"
#include "platform/linux/wayland/WaylandConnection.h"
#include "platform/Pasteboard.h"
#include "support/Await.h"

#include <gtest/gtest.h>

namespace {
/// Copies without having a window, as only clipboard managers can.
class ClipboardManager : public QObject
{
public:
    ClipboardManager()
    {
        connect(&m_compositor, &WaylandConnection::ready, this, [this] {
            m_manager = m_compositor.bind("ext_data_control_manager_v1").id;
            if (!m_manager)
                m_manager = m_compositor.bind("zwlr_data_control_manager_v1").id;
            const quint32 seat = m_compositor.bind("wl_seat").id;
            m_device = m_compositor.newId();
            m_compositor.send(m_manager, getDataDevice,
                              WaylandConnection::number(m_device) + WaylandConnection::number(seat));
        });
    }

    bool isReady() const { return m_device != 0; }

    void copy(const QByteArrayList& formats)
    {
        const quint32 source = m_compositor.newId();
        m_compositor.send(m_manager, createDataSource, WaylandConnection::number(source));
        for (const QByteArray& format : formats)
            m_compositor.send(source, offer, WaylandConnection::text(format));
        m_compositor.send(m_device, setSelection, WaylandConnection::number(source));
    }

    void clear() { m_compositor.send(m_device, setSelection, WaylandConnection::number(0)); }

private:
    // The numbers are positions in the protocol's description.
    enum ManagerRequest : quint16 { createDataSource, getDataDevice };
    enum SourceRequest : quint16 { offer };
    enum DeviceRequest : quint16 { setSelection };

    WaylandConnection m_compositor;
    quint32 m_manager = 0;
    quint32 m_device = 0;
};

/// Without reading it.
QStringList copiedFormats()
{
    static QStringList formats;
    const auto copy = await(SharedCopy::read("CLIPBOARD", [](const QStringList& offered) {
        formats = offered;
        return QStringList();
    }));
    return copy ? formats : QStringList{QStringLiteral("no answer")};
}
} // namespace

// Uses KWin itself. If an old copy counted as new, it would be back in the clipboard history after the user has deleted
// it.
TEST(RestoredCopyTest, StaysOutOfTheHistory)
{
    Pasteboard& pasteboard = Pasteboard::shared();
    ClipboardManager manager;
    ASSERT_TRUE(waitUntil([&] { return manager.isReady() && copiedFormats().isEmpty(); }));
    const auto staysOut = [&](const QByteArrayList& formats) {
        manager.copy(formats);
        EXPECT_TRUE(waitUntil([&] { return copiedFormats().contains(QString::fromUtf8(formats.first())); }));
        return await(pasteboard.copiedText()).isOld;
    };
    // KWin accepts what has this label only if the clipboard is empty.
    const QByteArray label = "application/x-kde-onlyReplaceEmpty";
    EXPECT_TRUE(staysOut({"after login", label}));
    EXPECT_TRUE(staysOut({"after login, again"}));
    EXPECT_FALSE(staysOut({"by the user"}));
    manager.clear();
    EXPECT_TRUE(staysOut({"after a password was cleared", label}));
}
