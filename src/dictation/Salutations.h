#pragma once

#include <QString>

/// Writes the greeting or closing of a letter as people type it. Speech recognition writes "Hi, Laura." and "Kind
/// regards, Tom." Smaller models leave them so, because they get nothing else of the letter. Only knows English ones,
/// and returns all other text unchanged.
QString withTypedSalutation(const QString& text);
/// Whether the text is for somebody who's greeted by name: "Hi Tom, are you coming on Sunday?"
bool beginsWithGreeting(const QString& text);
/// Whether the text has a greeting and a closing, set off by blank lines.
bool isCompleteEmail(const QString& text);
/// Whether the text is a letter's greeting, such as "Dear Anna," or ends with its closing. A reply may have no
/// greeting: "We'll take it.\n\nBest regards." Or the text is only the name below the closing.
bool endsWithSalutation(const QString& text, bool isForLetter);
