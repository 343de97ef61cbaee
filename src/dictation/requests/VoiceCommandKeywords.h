#pragma once

#include "dictation/Transcript.h"

/// What a text can ask for instead of being written down.
enum class VoiceCommand { readme, createApp, explain, improve, translate };

/// The phrases for each of these requests, by the rules of `isOrder`. They're translatable like the texts in windows,
/// so a translation can add its own to the English ones.
namespace VoiceCommandKeywords {
bool isGiven(const Transcript& transcript, VoiceCommand command);
}
