#pragma once

#include "base/AppPaths.h"

/// The folder for the server's identity and its audit log.
inline QString companionFolder()
{
    return AppPaths::supportDirectory() + QStringLiteral("/mobile-companion");
}
