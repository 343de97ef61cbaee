#pragma once

#include "platform/PointerWatcher.h"

/// A test clicks outside of Quorin by emitting `pressed`.
class ScriptedPointerWatcher : public PointerWatcher
{
};
