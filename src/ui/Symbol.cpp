/*
 * Turns symbols into icons that are colored when they are drawn. `icon` wraps a symbol and its
 * color in an engine, and Qt asks that engine to paint or to make a pixmap. Both ways lead to
 * `symbolPixmap`, which loads, mirrors, tints, and caches the picture. The engine keeps a
 * `DynamicColor` and converts it at each request, so an existing icon follows a change of
 * appearance.
 */
#include "ui/Symbol.h"

#include <QGuiApplication>
#include <QIconEngine>
#include <QImageReader>
#include <QMetaEnum>
#include <QPainter>
#include <QPixmapCache>

using namespace Qt::StringLiterals;

namespace {

const auto engineName = u"quorin-symbol"_s;

/// The path of the file with the symbol's name.
QString path(Symbol symbol)
{
    // The name of the enumerator is the name of the file: `Symbol::newChat` gives
    // ":/icons/newChat.svg". Rename both together.
    return u":/icons/%1.svg"_s.arg(QLatin1String(QMetaEnum::fromType<Symbol>().key(int(symbol))));
}

/// In right-to-left languages, the arrows for back and forward are swapped.
bool isMirrored(Symbol symbol)
{
    return (symbol == Symbol::back || symbol == Symbol::forward) && QGuiApplication::isRightToLeft();
}

void tint(QPixmap& pixmap, const QColor& color)
{
    QPainter painter(&pixmap);
    // `SourceIn` keeps the opacity of each pixel and replaces its color, so only the shapes in the
    // file matter.
    painter.setCompositionMode(QPainter::CompositionMode_SourceIn);
    painter.fillRect(QRect(QPoint(), pixmap.size()), color);
}

/// The symbol, drawn at this size in device pixels.
QPixmap symbolPixmap(Symbol symbol, const QSize& size, const QColor& color)
{
    // The key must contain everything that changes the pixels, or a wrong picture would come from
    // the cache. The width is enough for the size, because both callers ask for squares.
    const QString key = u"%1 %2 %3 %4"_s.arg(engineName).arg(int(symbol)).arg(size.width()).arg(color.rgba()) +
                        QString::number(isMirrored(symbol));
    QPixmap pixmap;
    if (QPixmapCache::find(key, &pixmap))
        return pixmap;
    QImageReader reader(path(symbol));
    // Must be set before reading, so that the file is drawn at the final size instead of being
    // scaled afterwards.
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
        // The pixmap has device pixels, but the target has logical ones: at a scale of 2, a square
        // of 16 gets a pixmap of 32.
        painter->drawPixmap(square, symbolPixmap(m_symbol, square.size() * scale, color(mode)));
    }
    QPixmap pixmap(const QSize& size, QIcon::Mode mode, QIcon::State) override
    {
        const int side = qMin(size.width(), size.height());
        return symbolPixmap(m_symbol, {side, side}, color(mode));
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
    // The engine's name identifies our own icons. Tinting detaches this copy of the pixmap, so the
    // cached one keeps its color.
    if (icon.name() == engineName)
        tint(pixmap, color);
    QRect target(QPoint(), pixmap.deviceIndependentSize().toSize());
    target.moveCenter(rect.center());
    painter.drawPixmap(target, pixmap);
}
