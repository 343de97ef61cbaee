#pragma once

class AIServiceError;

/// Says in the overlay that words were pasted as they were heard, and why. If the user has to do something about it,
/// offers that in an alert, which doesn't take the keyboard from the window with the words.
void explainVerbatimText(const AIServiceError& error);
