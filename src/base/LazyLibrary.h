#pragma once

#include <QLibrary>

/// A C library that is loaded on first use, and then stays in memory. A linked library would be loaded before the tray
/// icon appears, along with everything that it depends on. Add the library's package to the "to run" section of
/// scripts/packages.txt, because no tool will find this dependency.
struct LazyLibrary
{
    const char* name;
    int version;

    /// Returns null if the library isn't installed.
    QFunctionPointer find(const char* function) const
    {
        return QLibrary::resolve(QLatin1String(name), version, function);
    }
};

/// A function from a `LazyLibrary`, with the type from its header.
#define LOADED(library, function) reinterpret_cast<decltype(&function)>(library.find(#function))
