#pragma once

#include "ui/DynamicColor.h"

#include <QFont>
#include <QObject>

/// The look of every window: its colours, type and measures, in a light and a dark appearance that switch live.
class Theme : public QObject
{
    Q_OBJECT

public:
    enum class Appearance { light, dark };

    static Theme& shared();

    /// What the settings ask for; the system's own style when they follow it.
    static Appearance currentAppearance();
    /// Brings every open window to `currentAppearance`. The first call, at start, dresses the application.
    static void applyAppearance();

    struct Color
    {
        // Surfaces, from the back to the front.
        static constexpr DynamicColor sidebarBackground{0xF2F2F2, 0x1F1F1F};
        static constexpr DynamicColor window{0xF7F7F7, 0x252525};
        static constexpr DynamicColor content{0xFFFFFF, 0x232323}; ///< behind long texts, lists and chats
        static constexpr DynamicColor card{0xFFFFFF, 0x2D2D2D};
        static constexpr DynamicColor popup{0xFFFFFF, 0x303030}; ///< menus, tool tips, panels that float
        static constexpr DynamicColor assistantBubble{0xF7F7F7, 0x2E2E2E};
        static constexpr DynamicColor hairline{0x000000, 0xFFFFFF, 0.10};

        static constexpr DynamicColor text{0x1D1D20, 0xECECEE};
        static constexpr DynamicColor secondaryText{0x63636B, 0xA9A9B2};
        static constexpr DynamicColor disabledText{0xA3A3AA, 0x6E6E76};

        static constexpr DynamicColor accent{0x5A6FD6, 0x7B8EE0};
        static constexpr DynamicColor accentGradientEnd{0x6A7FE6, 0x8B9EF0};
        static constexpr DynamicColor accentText{0x4A5FC8, 0x9AAAF0}; ///< the accent as small text and links
        static constexpr DynamicColor accentFill{0x5468D2, 0x5468D2}; ///< the accent under white text
        static constexpr DynamicColor onAccentFill{0xFFFFFF, 0xFFFFFF};
        static constexpr DynamicColor selection{0x5A6FD6, 0x7B8EE0, 0.22};
        static constexpr DynamicColor focus{0x5A6FD6, 0x7B8EE0, 0.55};

        static constexpr DynamicColor success{0x1F7A45, 0x5CC98A};
        static constexpr DynamicColor warning{0x96600A, 0xE5B454};
        static constexpr DynamicColor danger{0xC4342B, 0xFF7B72};
        static constexpr DynamicColor dangerFill{0xC4342B, 0xC4342B}; ///< under white text

        static constexpr DynamicColor iconDefault{0x55555D, 0xB8B8C0};
        static constexpr DynamicColor iconTint{0x5A6FD6, 0x7B8EE0}; ///< the one large symbol of a window
    };

    /// Each view has one title; everything else is body text, smaller explanations and code.
    enum class Text { title, heading, body, caption, monospaced };
    static QFont font(Text text);

    /// Distances are whole steps: `Theme::step * 3`.
    static constexpr int step = 4;
    static constexpr int cardRadius = 12;
    static constexpr int controlRadius = 8;

Q_SIGNALS:
    /// Every window has its new colours. Widgets repaint by themselves; this is for what they can't see, like a tray
    /// icon.
    void changed();
};
