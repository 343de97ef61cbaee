#pragma once

#include <memory>

/// Replaces a service of the desktop with a scripted one until the process ends.
template <typename Interface, typename Scripted> Scripted* install()
{
    auto* const scripted = new Scripted;
    Interface::install(std::unique_ptr<Interface>(scripted));
    return scripted;
}
