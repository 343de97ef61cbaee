#pragma once

#include <QStringList>

namespace TerminalCommandSafetyChecker {
/// The damage that the command could do, with one line for each danger. Empty if it's harmless.
QStringList checkCommand(const QString& command);
} // namespace TerminalCommandSafetyChecker
