#pragma once

#include <QString>

/// Removes "please", "can you", and the like from the beginning, so that the text begins with the actual request.
QString withoutCourtesies(const QString& text);
/// Whether the text begins by calling the assistant: "Hey Quorin".
bool addressesAssistant(const QString& text);
