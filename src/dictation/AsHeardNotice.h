#pragma once

class AIServiceError;

/// Tells why words are pasted as they were heard, if the user can do something about it. It leaves the keyboard to the
/// window that gets them.
void tellWhyAsHeard(const AIServiceError& error);
