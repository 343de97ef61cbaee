#pragma once

#include <QStringList>

namespace TerminalCommandSafetyChecker {
/// What the command could destroy, a line for each danger; empty for a harmless one.
QStringList checkCommand(const QString& command);
} // namespace TerminalCommandSafetyChecker
