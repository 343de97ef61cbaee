/*
 * Checks that the desktop follows the theme and the animation setting through XSETTINGS, the X
 * protocol for sharing settings. A small daemon owns the selection by which programs find it, and
 * writes the settings into a property of its window. The test changes them one at a time and waits
 * until the desktop has noticed.
 */
#include "platform/linux/LinuxDesktop.h"
#include "support/Await.h"
#include "support/SessionBus.h"

#include <gtest/gtest.h>

namespace {
/// Takes the place of a desktop's settings daemon.
class Daemon
{
public:
    Daemon()
    {
        xcb_create_window(m_server.get(), 0, m_window, m_server.root(), 0, 0, 1, 1, 0, XCB_WINDOW_CLASS_INPUT_ONLY,
                          XCB_COPY_FROM_PARENT, 0, nullptr);
        // The owner of this selection is the settings daemon of screen 0, and its window carries
        // the property.
        xcb_set_selection_owner(m_server.get(), m_window, m_server.atom("_XSETTINGS_S0"), XCB_CURRENT_TIME);
        xcb_flush(m_server.get());
    }

    void tell(quint32 showsAnimations, const QByteArray& theme)
    {
        QByteArray settings;
        QDataStream stream(&settings, QIODevice::WriteOnly);
        stream.setByteOrder(QDataStream::LittleEndian);
        // The header: a zero byte for little-endian order with three bytes of padding, then the
        // serial number, then the number of settings.
        stream << quint32(0) << quint32(1) << quint32(2);
        // Type 0 is an integer. Its name has 20 bytes, a multiple of four, so no padding follows.
        stream << quint8(0) << quint8(0) << quint16(20);
        stream.writeRawData("Gtk/EnableAnimations", 20);
        stream << quint32(0) << showsAnimations;
        // Type 1 is a string. Its name has 13 bytes and is padded with three zeros to 16.
        stream << quint8(1) << quint8(0) << quint16(13);
        stream.writeRawData("Net/ThemeName\0\0\0", 16);
        stream << quint32(0) << quint32(theme.size());
        // No padding is written here, so a theme's name needs a length that's a multiple of four,
        // like "Adwaita-dark" with 12 or "Greybird" with 8.
        stream.writeRawData(theme.constData(), int(theme.size()));
        xcb_change_property(m_server.get(), XCB_PROP_MODE_REPLACE, m_window, m_server.atom("_XSETTINGS_SETTINGS"),
                            m_server.atom("_XSETTINGS_SETTINGS"), 8, quint32(settings.size()), settings.constData());
        xcb_flush(m_server.get());
    }

private:
    X11Connection m_server;
    // Has to be declared after the connection, which provides the ID.
    const xcb_window_t m_window = xcb_generate_id(m_server.get());
};
} // namespace

TEST(X11SettingsTest, FollowsThemeAndAnimationsWithoutAPortal)
{
    const SessionBus bus;
    Daemon daemon;
    daemon.tell(1, "Adwaita-dark");
    LinuxDesktop desktop;
    int changes = 0;
    QObject::connect(&desktop, &Desktop::isDarkChanged, [&changes] { ++changes; });
    EXPECT_TRUE(waitUntil([&] { return desktop.isDark(); }));
    EXPECT_TRUE(desktop.showsAnimations());
    daemon.tell(0, "Adwaita-dark");
    EXPECT_TRUE(waitUntil([&] { return !desktop.showsAnimations(); }));
    daemon.tell(0, "Greybird");
    EXPECT_TRUE(waitUntil([&] { return !desktop.isDark(); }));
    daemon.tell(0, "Arc-Dark");
    EXPECT_TRUE(waitUntil([&] { return desktop.isDark(); }));
    // One change to Greybird and one to Arc-Dark. Neither the first reading nor the change of the
    // animations counts.
    EXPECT_EQ(changes, 2);
}
