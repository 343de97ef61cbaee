#pragma once

#include "support/TemporaryHome.h"

#include <QApplication>

/// Sets Qt up as the program does, but with a temporary home folder and without access to the user's keyring. Its
/// windows are only on a screen under tests/support/with-x.
class BenchApplication
{
public:
    BenchApplication(int& argc, char* argv[]);

private:
    const TemporaryHome m_home;
    std::optional<QApplication> m_application;
};
