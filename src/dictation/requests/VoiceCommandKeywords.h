#pragma once

#include "dictation/Transcript.h"

/// What a text can order, beside being written down.
enum class VoiceCommand { readme, createApp, explain, improve, translate };

/// The phrases by which each order is known, by the rules of `isOrder`. They are texts like those of the windows, so
/// that a translation can bring its own beside the English ones.
namespace VoiceCommandKeywords {
bool isGiven(const Transcript& transcript, VoiceCommand command);
}
