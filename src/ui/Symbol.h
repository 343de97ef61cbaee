#pragma once

#include "ui/Theme.h"

#include <QIcon>

class QPainter;

namespace Icons {
Q_NAMESPACE

/// The pictures in windows, named after their meaning. Each is a file in resources/icons.
enum class Symbol {
    // Actions
    add,
    attach,
    close,
    copy,
    download,
    edit,
    link,
    newChat,
    pin,
    quit,
    refresh,
    remove,
    repair,
    scanCode,
    search,
    stop,
    synchronize,
    trash,
    // Directions
    back,
    forward,
    up,
    down,
    menu,
    more,
    // States
    checked,
    expired,
    failure,
    information,
    question,
    success,
    visible,
    warning,
    // Things
    approval,
    assistant,
    automation,
    book,
    brain,
    broadcast,
    calendar,
    chart,
    chat,
    chip,
    clipboard,
    clock,
    code,
    command,
    computer,
    cube,
    document,
    excludedApplication,
    folder,
    globe,
    image,
    judge,
    key,
    keyboard,
    knowledge,
    lightning,
    lock,
    mail,
    microphone,
    network,
    number,
    person,
    phone,
    policies,
    privacy,
    server,
    settings,
    star,
    switches,
    tablet,
    terminal,
    themeDark,
    themeLight,
    wand,
    waveform,
    windows,
    wireless,
    writing,
};
Q_ENUM_NS(Symbol)

} // namespace Icons
using Icons::Symbol;

/// A picture that is colored when it's drawn, so that it follows the appearance. On a button, it has the color of the
/// button's text. It's sharpest at 16 and 32 pixels.
QIcon icon(Symbol symbol, DynamicColor color = Theme::Color::iconDefault);

/// Draws an icon in the center of the rectangle. Quorin's own icons get this color; others keep theirs.
void drawIcon(QPainter& painter, const QRect& rect, const QIcon& icon, const QSize& size, const QColor& color);
