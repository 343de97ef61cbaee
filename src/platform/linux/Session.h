#pragma once

/// Which system draws the screen and handles the keyboard. Quorin is always an X11 program. On Wayland, its windows are
/// shown by an X server that runs like any other program, and sees only what the desktop allows.
enum class Session { x11, gnome, plasma, otherWayland };

Session session();
