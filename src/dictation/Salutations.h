#pragma once

#include <QString>

/// Writes the greeting or closing of a letter as people type it. Speech recognition writes "Hi, Laura." and "Kind
/// regards, Tom." Smaller models leave them so, because they get nothing else of the letter. Only knows English ones,
/// and returns all other text unchanged.
QString withTypedSalutation(const QString& text);
/// Whether the text is for somebody who's greeted by name: "Hi Tom, are you coming on Sunday?"
bool beginsWithGreeting(const QString& text);
/// Whether this is a closing with a name below it: "Thanks,\nJulia".
bool isSignedClosing(const QString& text);
