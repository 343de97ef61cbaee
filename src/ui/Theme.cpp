/*
 * Provides the single `Theme` object and the font for each kind of text.
 */
#include "ui/Theme.h"

#include <QApplication>

using namespace Qt::StringLiterals;

Theme& Theme::shared()
{
    // Never deleted, so connections to it stay valid until the program ends.
    static auto* const instance = new Theme;
    return *instance;
}

QFont Theme::font(Text text)
{
    // Starting with the application's font keeps its family for every kind but `monospaced`, which
    // sets its own families.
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
        font.setFamilies({u"JetBrains Mono"_s, u"monospace"_s});
        font.setStyleStrategy(QFont::PreferNoShaping); // otherwise, "!=" could turn into a single character
        font.setPixelSize(13);
        break;
    }
    return font;
}
