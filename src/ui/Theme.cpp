#include "ui/Theme.h"

#include <QApplication>
#include <QPalette>

using namespace Qt::StringLiterals;

namespace {

/// 0 system, 1 light, 2 dark.
int appearanceMode()
{
    return 1;
}

bool systemIsDark()
{
    return false;
}

Theme::Appearance shown = Theme::Appearance::light;

} // namespace

DynamicColor::operator QColor() const
{
    return shown == Theme::Appearance::dark ? dark() : light();
}

Theme& Theme::shared()
{
    static auto* const instance = new Theme;
    return *instance;
}

Theme::Appearance Theme::currentAppearance()
{
    const int mode = appearanceMode();
    return mode == 2 || (mode == 0 && systemIsDark()) ? Appearance::dark : Appearance::light;
}

void Theme::applyAppearance()
{
    shown = currentAppearance();
    Q_EMIT shared().changed();
}

QFont Theme::font(Text text)
{
    QFont font = QApplication::font();
    switch (text) {
    case Text::title:
        font.setPixelSize(20);
        font.setWeight(QFont::DemiBold);
        break;
    case Text::heading:
        font.setPixelSize(14);
        font.setWeight(QFont::DemiBold);
        break;
    case Text::body:
        font.setPixelSize(14);
        break;
    case Text::caption:
        font.setPixelSize(12);
        break;
    case Text::monospaced:
        font.setFamilies({u"monospace"_s});
        font.setPixelSize(13);
        break;
    }
    return font;
}
