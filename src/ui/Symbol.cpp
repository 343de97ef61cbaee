#include "ui/Symbol.h"

#include "base/EnumTable.h"

#include <QGuiApplication>
#include <QIconEngine>
#include <QImageReader>
#include <QPainter>
#include <QPixmapCache>
#include <QStandardPaths>

using namespace Qt::StringLiterals;

namespace {

/// A symbolic icon of Adwaita as "folder/name", or the name of a file in resources/icons.
struct Picture
{
    Symbol symbol;
    const char* file;
};

constexpr Picture pictures[] = {
    {Symbol::add, "actions/list-add"},
    {Symbol::attach, "status/mail-attachment"},
    {Symbol::close, "ui/window-close"},
    {Symbol::copy, "actions/edit-copy"},
    {Symbol::download, "places/folder-download"},
    {Symbol::edit, "actions/document-edit"},
    {Symbol::link, "link"},
    {Symbol::newChat, "actions/chat-message-new"},
    {Symbol::pin, "actions/view-pin"},
    {Symbol::quit, "actions/system-shutdown"},
    {Symbol::refresh, "actions/view-refresh"},
    {Symbol::remove, "actions/list-remove"},
    {Symbol::repair, "categories/preferences-system"},
    {Symbol::scanCode, "qr"},
    {Symbol::search, "actions/edit-find"},
    {Symbol::stop, "stop"},
    {Symbol::synchronize, "emblems/emblem-synchronizing"},
    {Symbol::trash, "places/user-trash"},
    {Symbol::back, "actions/go-previous"},
    {Symbol::forward, "actions/go-next"},
    {Symbol::up, "actions/go-up"},
    {Symbol::down, "actions/go-down"},
    {Symbol::menu, "actions/open-menu"},
    {Symbol::more, "actions/view-more-horizontal"},
    {Symbol::checked, "actions/object-select"},
    {Symbol::expired, "status/alarm"},
    {Symbol::failure, "failure"},
    {Symbol::information, "actions/help-about"},
    {Symbol::question, "status/dialog-question"},
    {Symbol::success, "emblems/emblem-default"},
    {Symbol::visible, "actions/view-reveal"},
    {Symbol::warning, "status/dialog-warning"},
    {Symbol::approval, "approval"},
    {Symbol::assistant, "sparkles"},
    {Symbol::automation, "actions/system-run"},
    {Symbol::book, "book"},
    {Symbol::brain, "brain"},
    {Symbol::broadcast, "broadcast"},
    {Symbol::calendar, "mimetypes/x-office-calendar"},
    {Symbol::chart, "chart"},
    {Symbol::chat, "chat"},
    {Symbol::chip, "chip"},
    {Symbol::clipboard, "actions/edit-paste"},
    {Symbol::clock, "actions/document-open-recent"},
    {Symbol::code, "code"},
    {Symbol::command, "command"},
    {Symbol::computer, "devices/computer"},
    {Symbol::cube, "cube"},
    {Symbol::document, "mimetypes/x-office-document"},
    {Symbol::excludedApplication, "excluded"},
    {Symbol::folder, "places/folder"},
    {Symbol::globe, "globe"},
    {Symbol::image, "mimetypes/image-x-generic"},
    {Symbol::judge, "judge"},
    {Symbol::key, "status/dialog-password"},
    {Symbol::keyboard, "devices/input-keyboard"},
    {Symbol::knowledge, "knowledge"},
    {Symbol::lightning, "bolt"},
    {Symbol::lock, "status/changes-prevent"},
    {Symbol::mail, "status/mail-unread"},
    {Symbol::microphone, "devices/audio-input-microphone"},
    {Symbol::network, "places/network-workgroup"},
    {Symbol::number, "number"},
    {Symbol::person, "status/avatar-default"},
    {Symbol::phone, "devices/phone"},
    {Symbol::policies, "policies"},
    {Symbol::privacy, "privacy"},
    {Symbol::server, "server"},
    {Symbol::settings, "categories/applications-system"},
    {Symbol::star, "status/starred"},
    {Symbol::switches, "switches"},
    {Symbol::tablet, "devices/tablet"},
    {Symbol::terminal, "legacy/utilities-terminal"},
    {Symbol::themeDark, "status/weather-clear-night"},
    {Symbol::themeLight, "status/display-brightness"},
    {Symbol::wand, "wand"},
    {Symbol::waveform, "waveform"},
    {Symbol::windows, "ui/focus-windows"},
    {Symbol::wireless, "status/network-wireless-signal-excellent"},
    {Symbol::writing, "writing"},
};
static_assert(isInEnumOrder(pictures, &Picture::symbol));

const auto engineName = u"quorin-symbol"_s;

QString path(Symbol symbol)
{
    const QString file = QLatin1String(pictures[size_t(symbol)].file);
    if (!file.contains(u'/'))
        return u":/icons/"_s + file + u".svg"_s;
    return QStandardPaths::locate(QStandardPaths::GenericDataLocation,
                                  u"icons/Adwaita/scalable/"_s + file + u"-symbolic.svg"_s);
}

/// Back and forward change places where text runs from right to left.
bool isMirrored(Symbol symbol)
{
    return (symbol == Symbol::back || symbol == Symbol::forward) && QGuiApplication::isRightToLeft();
}

void tint(QPixmap& pixmap, const QColor& color)
{
    QPainter painter(&pixmap);
    painter.setCompositionMode(QPainter::CompositionMode_SourceIn);
    painter.fillRect(QRect(QPoint(), pixmap.size()), color);
}

/// The picture in device pixels.
QPixmap drawn(Symbol symbol, const QSize& size, const QColor& color)
{
    const QString key = u"%1 %2 %3 %4"_s.arg(engineName).arg(int(symbol)).arg(size.width()).arg(color.rgba()) +
                        QString::number(isMirrored(symbol));
    QPixmap pixmap;
    if (QPixmapCache::find(key, &pixmap))
        return pixmap;
    QImageReader reader(path(symbol));
    reader.setScaledSize(size);
    pixmap = QPixmap::fromImage(reader.read().mirrored(isMirrored(symbol), false));
    tint(pixmap, color);
    QPixmapCache::insert(key, pixmap);
    return pixmap;
}

class SymbolEngine : public QIconEngine
{
public:
    SymbolEngine(Symbol symbol, DynamicColor color) : m_symbol(symbol), m_color(color) {}

    void paint(QPainter* painter, const QRect& rect, QIcon::Mode mode, QIcon::State) override
    {
        const int side = qMin(rect.width(), rect.height());
        QRect square(0, 0, side, side);
        square.moveCenter(rect.center());
        const qreal scale = painter->device()->devicePixelRatio();
        painter->drawPixmap(square, drawn(m_symbol, square.size() * scale, color(mode)));
    }
    QPixmap pixmap(const QSize& size, QIcon::Mode mode, QIcon::State) override
    {
        const int side = qMin(size.width(), size.height());
        return drawn(m_symbol, {side, side}, color(mode));
    }
    QIconEngine* clone() const override { return new SymbolEngine(*this); }
    QString key() const override { return engineName; }
    QString iconName() override { return engineName; }
    bool isNull() override { return false; }

private:
    QColor color(QIcon::Mode mode) const { return mode == QIcon::Disabled ? Theme::Color::disabledText : m_color; }

    Symbol m_symbol;
    DynamicColor m_color;
};

} // namespace

QIcon icon(Symbol symbol, DynamicColor color)
{
    return QIcon(new SymbolEngine(symbol, color));
}

void drawIcon(QPainter& painter, const QRect& rect, const QIcon& icon, const QSize& size, const QColor& color)
{
    const qreal scale = painter.device()->devicePixelRatio();
    QPixmap pixmap = icon.pixmap(size, scale);
    if (icon.name() == engineName)
        tint(pixmap, color);
    QRect place(QPoint(), pixmap.deviceIndependentSize().toSize());
    place.moveCenter(rect.center());
    painter.drawPixmap(place, pixmap);
}
