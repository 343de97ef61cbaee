#pragma once

#include "support/TemporaryHome.h"

#include <QApplication>

/// Qt as the program sets it up, in a home of its own and away from the user's keyring. Its windows are on a screen
/// only under tests/support/with-x.
class BenchApplication
{
public:
    BenchApplication(int& argc, char* argv[]);

private:
    const TemporaryHome m_home;
    std::optional<QApplication> m_application;
};
