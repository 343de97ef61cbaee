#pragma once

#include <QLibrary>

/// A C library that is loaded with its first use and then stays. A linked one is loaded before the tray icon appears,
/// with all that it needs in turn. Its package belongs among those to run in scripts/packages.txt, since no tool finds
/// it.
struct LateLibrary
{
    const char* name;
    int version;

    /// Null when the library isn't installed.
    QFunctionPointer find(const char* function) const
    {
        return QLibrary::resolve(QLatin1String(name), version, function);
    }
};

/// A function of a `LateLibrary`, with the type that its header gives it.
#define LOADED(library, function) reinterpret_cast<decltype(&function)>(library.find(#function))
