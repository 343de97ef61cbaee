#pragma once

#include "ui/Theme.h"

#include <QIcon>

class QPainter;

namespace Icons {
Q_NAMESPACE

/// The pictures of the interface, named after what they stand for. Each is a file in resources/icons.
enum class Symbol {
    // Things to do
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
    // Where to go
    back,
    forward,
    up,
    down,
    menu,
    more,
    // How things are
    checked,
    expired,
    failure,
    information,
    question,
    success,
    visible,
    warning,
    // What things are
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

/// A picture that takes its colour when it is drawn, so that it follows the appearance; on a button it takes the colour
/// of the button's text. Sharpest at 16 and 32 pixels.
QIcon icon(Symbol symbol, DynamicColor color = Theme::Color::iconDefault);

/// Draws an icon in the middle of the rectangle: one of ours in this colour, any other as it is.
void drawIcon(QPainter& painter, const QRect& rect, const QIcon& icon, const QSize& size, const QColor& color);
