#pragma once

#include "base/AppPaths.h"

/// Where the server's identity and its audit log lie.
inline QString companionFolder()
{
    return AppPaths::supportDirectory() + QStringLiteral("/mobile-companion");
}
