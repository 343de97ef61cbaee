#pragma once

class AIServiceError;

/// Explains why words are pasted as they were heard, if the user can do something about it. The alert doesn't take the
/// keyboard from the window that receives the words.
void explainVerbatimText(const AIServiceError& error);
