#pragma once

#include <memory>

/// Puts a scripted service in the place of the desktop's own, for the rest of the process.
template <typename Interface, typename Scripted> Scripted* install()
{
    auto* const scripted = new Scripted;
    Interface::install(std::unique_ptr<Interface>(scripted));
    return scripted;
}
