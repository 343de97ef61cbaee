#pragma once

#include "platform/HistoryChord.h"

class ScriptedHistoryChord : public HistoryChord
{
public:
    bool isFree = true; ///< no other program uses the shortcut

    bool claim() override { return isFree; }
};
