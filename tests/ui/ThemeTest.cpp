/*
 * Checks the theme's colors and the switch between their light and dark variants. The first test
 * measures the contrast of text colors against the surfaces listed for them, after laying a veil
 * such as the selection over the surface. The second keeps one label open while first the setting
 * and then the desktop changes, and reads back its background and text color.
 */
#include "ui/Theme.h"

#include "config/Settings.h"
#include "support/ScriptedDesktop.h"
#include "ui/labels/Label.h"

#include <cmath>
#include <gtest/gtest.h>
#include <QImage>

using namespace Qt::StringLiterals;

namespace {

// Each channel is made linear before it is weighted. The weights add up to 1, so black gives 0 and
// white gives 1.
double luminance(const QColor& color)
{
    const auto linear = [](double value) {
        return value <= 0.04045 ? value / 12.92 : std::pow((value + 0.055) / 1.055, 2.4);
    };
    return 0.2126 * linear(color.redF()) + 0.7152 * linear(color.greenF()) + 0.0722 * linear(color.blueF());
}

/// The contrast ratio as defined by the Web Content Accessibility Guidelines.
double contrast(const QColor& color, const QColor& otherColor)
{
    // Sorting makes the order of the arguments irrelevant and the ratio at least 1: black and
    // white give 1.05 / 0.05 = 21. The braces matter, as minmax returns copies for a list but
    // references for two arguments, which would dangle here.
    const auto [darker, lighter] = std::minmax({luminance(color), luminance(otherColor)});
    return (lighter + 0.05) / (darker + 0.05);
}

// Expects an opaque ground. With a veil of alpha 0.25, a channel of 1 over a channel of 0 gives
// 0.25.
QColor blended(const QColor& veil, const QColor& ground)
{
    const auto mix = [&](float above, float below) { return above * veil.alphaF() + below * (1 - veil.alphaF()); };
    return QColor::fromRgbF(mix(veil.redF(), ground.redF()), mix(veil.greenF(), ground.greenF()),
                            mix(veil.blueF(), ground.blueF()));
}

} // namespace

TEST(ThemeTest, TextIsReadableOnEverySurface)
{
    using Color = Theme::Color;
    // Fully transparent, so cases without a veil can go through the same computation and keep
    // their surface as it is.
    constexpr DynamicColor nothing = Color::hairline.withOpacity(0);
    const QList<DynamicColor> surfaces = {Color::sidebarBackground, Color::window, Color::content, Color::card,
                                          Color::popup};
    struct Case
    {
        const char* name;
        DynamicColor text;
        QList<DynamicColor> surfaces;
        // Lies between the surface and the text, so it changes only the ground that the text is
        // measured against.
        DynamicColor veil;
    };
    const Case cases[] = {
        {"text", Color::text, surfaces, nothing},
        {"selected text", Color::text, surfaces, Color::selection},
        {"secondary text", Color::secondaryText, surfaces, nothing},
        {"accent text", Color::accentText, surfaces, nothing},
        {"selected accent text", Color::accentText, surfaces, Color::selection},
        {"success", Color::success, surfaces, nothing},
        {"warning", Color::warning, surfaces, nothing},
        {"danger", Color::danger, surfaces, nothing},
        {"control", Color::text, {Color::control}, Color::pressedTint},
        {"filled button", Color::onFill, {Color::accentFill, Color::dangerFill}, nothing},
    };
    for (const Case& testCase : cases) {
        for (const DynamicColor& surface : testCase.surfaces) {
            EXPECT_GE(contrast(testCase.text.light(), blended(testCase.veil.light(), surface.light())), 4.5)
                << testCase.name;
            EXPECT_GE(contrast(testCase.text.dark(), blended(testCase.veil.dark(), surface.dark())), 4.5)
                << testCase.name;
        }
    }
}

TEST(ThemeTest, ThemeChangesApplyToOpenWindows)
{
    // The installed pointer owns the desktop; this one is kept to change it later.
    auto* desktop = new ScriptedDesktop;
    Desktop::install(std::unique_ptr<Desktop>(desktop));
    Theme::applyAppearance();
    Label window(u"Quiet"_s, Theme::Text::caption);
    window.show();
    const auto expect = [&](QColor ground, QColor text) {
        // Lets changes that arrive through the event loop take effect before the label is drawn.
        QCoreApplication::processEvents();
        EXPECT_EQ(window.grab().toImage().pixelColor(0, 0), ground);
        EXPECT_EQ(window.palette().color(window.foregroundRole()), text);
    };
    expect(Theme::Color::window.light(), Theme::Color::secondaryText.light());

    // Mode 2 turns the window dark although the desktop is still light.
    Settings::shared().appearanceMode.set(2);
    Theme::applyAppearance();
    expect(Theme::Color::window.dark(), Theme::Color::secondaryText.dark());

    // Mode 0 follows the desktop, so the setDark below has to reach the open label without another
    // call to applyAppearance.
    Settings::shared().appearanceMode.set(0);
    Theme::applyAppearance();
    expect(Theme::Color::window.light(), Theme::Color::secondaryText.light());
    desktop->setDark(true);
    expect(Theme::Color::window.dark(), Theme::Color::secondaryText.dark());
}
