#pragma once

#include "platform/PointerWatcher.h"

/// A test clicks elsewhere by emitting `pressed`.
class ScriptedPointerWatcher : public PointerWatcher
{
};
