#pragma once

#include <QTemporaryDir>

/// An empty home folder for this process and those that it starts. Create it before anything asks for a path.
class TemporaryHome : public QTemporaryDir
{
public:
    TemporaryHome()
    {
        qputenv("HOME", path().toUtf8());
        for (const char* name : {"XDG_DATA_HOME", "XDG_CONFIG_HOME", "XDG_CACHE_HOME", "XDG_STATE_HOME"})
            qunsetenv(name);
    }
};
