#pragma once

#include "ui/DynamicColor.h"

#include <QFont>
#include <QObject>

/// The look of all windows: colors, fonts, and sizes, for light and dark appearance. The appearance can change at any
/// time.
class Theme : public QObject
{
    Q_OBJECT

public:
    enum class Appearance { light, dark };

    static Theme& shared();

    /// The appearance from the settings, or the system's if the settings follow it.
    static Appearance currentAppearance();
    /// Changes all open windows to `currentAppearance`. The first call, at startup, also sets up the application's
    /// style.
    static void applyAppearance();

    struct Color
    {
        // Surfaces. The first five are in order, from back to front.
        static constexpr DynamicColor sidebarBackground{0xF2F2F2, 0x1F1F1F};
        static constexpr DynamicColor window{0xF7F7F7, 0x262626};
        static constexpr DynamicColor content{0xFFFFFF, 0x212121}; ///< behind fields, lists, long text, and chats
        static constexpr DynamicColor card{0xFFFFFF, 0x2E2E2E};
        static constexpr DynamicColor popup{0xFFFFFF, 0x333333}; ///< menus, tooltips, and floating panels
        static constexpr DynamicColor hairline{0x000000, 0xFFFFFF, 0.09};

        static constexpr DynamicColor text{0x1D1D20, 0xECECEE};
        static constexpr DynamicColor secondaryText{0x63636B, 0xA9A9B2};
        static constexpr DynamicColor disabledText{0xA3A3AA, 0x77777F};
        static constexpr DynamicColor placeholder{0x70707A, 0x8A8A93}; ///< must not look like real text

        static constexpr DynamicColor accent{0x5A6FD6, 0x7B8EE0};
        static constexpr DynamicColor accentSoft{0x5A6FD6, 0x7B8EE0, 0.10, 0.20}; ///< draws attention to something
        static constexpr DynamicColor accentText{0x4055BC, 0xA3B2F4}; ///< the accent color for small text and links
        static constexpr DynamicColor accentFill{0x5468D2, 0x5468D2}; ///< the accent color behind text in `onFill`
        static constexpr DynamicColor dangerFill{0xC4342B, 0xC4342B};
        static constexpr DynamicColor onFill{0xFFFFFF, 0xFFFFFF}; ///< text and marks on the two fill colors

        static constexpr DynamicColor success{0x1F7A45, 0x5CC98A};
        static constexpr DynamicColor warning{0xAD4E00, 0xE5B454};
        static constexpr DynamicColor danger{0xC4342B, 0xFF7B72};

        static constexpr DynamicColor selection{0x5A6FD6, 0x7B8EE0, 0.20};
        static constexpr DynamicColor focus{0x5A6FD6, 0x7B8EE0, 0.75};

        static constexpr DynamicColor iconDefault{0x55555D, 0xB8B8C0};
        static constexpr DynamicColor iconTint{0x5A6FD6, 0x7B8EE0}; ///< the single large symbol in a window

        static constexpr DynamicColor none{0, 0, 0};

        // Controls. The veils show that a control is hovered over or pressed, and go on top of any background.
        static constexpr DynamicColor control{0xFFFFFF, 0x3D3D3D};
        static constexpr DynamicColor controlBorder{0x000000, 0xFFFFFF, 0.15, 0.12};
        static constexpr DynamicColor track{0x000000, 0xFFFFFF, 0.08}; ///< the groove of switches and sliders
        static constexpr DynamicColor switchOff{0x000000, 0xFFFFFF, 0.42, 0.36};
        static constexpr DynamicColor knob{0xFFFFFF, 0xE4E4E8};
        static constexpr DynamicColor scrollHandle{0x000000, 0xFFFFFF};
        static constexpr DynamicColor hoverTint{0x000000, 0xFFFFFF, 0.045};
        static constexpr DynamicColor pressedTint{0x000000, 0xFFFFFF, 0.09};
    };

    /// Titles are for whole views and large numbers, headings for parts of a view, and captions for short notes.
    enum class Text { title, heading, body, caption, monospaced };
    static QFont font(Text text);

    /// Most spacing is a whole multiple of this, such as `Theme::step * 3`.
    static constexpr int step = 4;
    static constexpr int controlHeight = step * 8; ///< the height of buttons, drop-down lists, and single-line fields
    static constexpr int cardRadius = 12;
    static constexpr int controlRadius = 8;

Q_SIGNALS:
    /// All windows have their new colors. Widgets repaint automatically; this is for everything else, such as the tray
    /// icon.
    void changed();
};
