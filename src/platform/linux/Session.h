#pragma once

/// Who draws the screen and keeps the keyboard. Quorin is an X11 program in all of them: under Wayland, an X server
/// among the other programs shows its windows, and sees only what the desktop lets it.
enum class Session { x11, gnome, plasma, otherWayland };

Session session();
