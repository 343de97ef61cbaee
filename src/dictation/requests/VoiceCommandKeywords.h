#pragma once

#include "dictation/Transcript.h"

/// What a transcript can ask for, instead of being text to paste.
enum class VoiceCommand { readme, createApp, explain, improve, translate };

/// The phrases for each of these requests, by the rules of `asksFor`. They can be translated, like the text in windows,
/// so a translation can add its own phrases to the English ones.
namespace VoiceCommandKeywords {
bool isGiven(const Transcript& transcript, VoiceCommand command);
}
