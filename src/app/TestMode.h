#pragma once

#include <QStringList>

/// Runs one generation job from the command line, without windows, a tray icon, or the keyring.
namespace TestMode {
bool isRequested(int argc, char* argv[]);

/// Runs the job that the arguments describe, and returns the exit status.
int run(const QStringList& arguments);
} // namespace TestMode
