#pragma once

#include <QStringList>

/// One generation job from the command line, without windows, tray and keyring.
namespace TestMode {
bool isWanted(int argc, char* argv[]);

/// Runs the job that the arguments name; returns the exit status.
int run(const QStringList& arguments);
} // namespace TestMode
