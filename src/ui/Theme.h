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
        static constexpr DynamicColor window{0xF7F7F7, 0x262626};
        static constexpr DynamicColor content{0xFFFFFF, 0x212121}; ///< behind fields, lists, long texts and chats
        static constexpr DynamicColor card{0xFFFFFF, 0x2E2E2E};
        static constexpr DynamicColor popup{0xFFFFFF, 0x333333}; ///< menus, tool tips, panels that float
        static constexpr DynamicColor assistantBubble{0xF7F7F7, 0x2E2E2E};
        static constexpr DynamicColor hairline{0x000000, 0xFFFFFF, 0.09};

        static constexpr DynamicColor text{0x1D1D20, 0xECECEE};
        static constexpr DynamicColor secondaryText{0x63636B, 0xA9A9B2};
        static constexpr DynamicColor disabledText{0xA3A3AA, 0x77777F};
        static constexpr DynamicColor placeholder{0x70707A, 0x8A8A93}; ///< an example in a field, never taken for text

        static constexpr DynamicColor accent{0x5A6FD6, 0x7B8EE0};
        static constexpr DynamicColor accentGradientEnd{0x6A7FE6, 0x8B9EF0};
        static constexpr DynamicColor accentSoft{0x5A6FD6, 0x7B8EE0, 0.10, 0.20}; ///< behind what is worth a look
        static constexpr DynamicColor accentText{0x4055BC, 0xA3B2F4}; ///< the accent as small text and links
        static constexpr DynamicColor accentFill{0x5468D2, 0x5468D2}; ///< the accent under `onFill`
        static constexpr DynamicColor dangerFill{0xC4342B, 0xC4342B};
        static constexpr DynamicColor onFill{0xFFFFFF, 0xFFFFFF}; ///< text and marks on the two fills

        static constexpr DynamicColor success{0x1F7A45, 0x5CC98A};
        static constexpr DynamicColor warning{0xAD4E00, 0xE5B454};
        static constexpr DynamicColor danger{0xC4342B, 0xFF7B72};

        static constexpr DynamicColor selection{0x5A6FD6, 0x7B8EE0, 0.20};
        static constexpr DynamicColor focus{0x5A6FD6, 0x7B8EE0, 0.75};

        static constexpr DynamicColor iconDefault{0x55555D, 0xB8B8C0};
        static constexpr DynamicColor iconTint{0x5A6FD6, 0x7B8EE0}; ///< the one large symbol of a window

        static constexpr DynamicColor none{0, 0, 0};

        // Controls. The veils answer the pointer and lie over any face.
        static constexpr DynamicColor control{0xFFFFFF, 0x3D3D3D};
        static constexpr DynamicColor controlBorder{0x000000, 0xFFFFFF, 0.15, 0.12};
        static constexpr DynamicColor track{0x000000, 0xFFFFFF, 0.08}; ///< what a knob or a segment moves on
        static constexpr DynamicColor switchOff{0x000000, 0xFFFFFF, 0.42, 0.36};
        static constexpr DynamicColor knob{0xFFFFFF, 0xE4E4E8};
        static constexpr DynamicColor scrollHandle{0x000000, 0xFFFFFF};
        static constexpr DynamicColor hoverVeil{0x000000, 0xFFFFFF, 0.045};
        static constexpr DynamicColor pressedVeil{0x000000, 0xFFFFFF, 0.09};
    };

    /// Each view has one title; everything else is body text, smaller explanations and code.
    enum class Text { title, heading, body, caption, monospaced };
    static QFont font(Text text);

    /// Distances are whole steps: `Theme::step * 3`.
    static constexpr int step = 4;
    static constexpr int controlHeight = step * 8; ///< of buttons, lists and fields with one line
    static constexpr int cardRadius = 12;
    static constexpr int controlRadius = 8;

Q_SIGNALS:
    /// Every window has its new colours. Widgets repaint by themselves; this is for what they can't see, like a tray
    /// icon.
    void changed();
};
