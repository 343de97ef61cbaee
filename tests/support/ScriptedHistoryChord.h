#pragma once

#include "platform/HistoryChord.h"

class ScriptedHistoryChord : public HistoryChord
{
public:
    bool isFree = true;

    bool claim() override { return isFree; }
};
