#pragma once

#include <optional>
#include <QString>

/// Learns how the user begins and ends what they write.
namespace LetterHabits {
/// `dictated` is what the user said, if a model has finished the text. A greeting or signature that the user didn't say
/// is the model's habit. A finished text is tidy, so the rules for a sign-off are stricter, and a simple "Hi," counts
/// as a greeting.
///
/// If `dictated` isn't set, the text was copied, and anybody may have written it. Then it only counts if it's signed
/// with the user's name, and a greeting only if it isn't addressed to the user.
struct Letter
{
    QString text;
    std::optional<QString> appContext; ///< the name of the letter's `TextFormat`, if it's known
    std::optional<QString> dictated = {};
};

/// Learns the first sign-off in the last five lines, and the name below it.
void extractEmailSignature(const Letter& letter);
/// Learns the first line if it's only a greeting.
void extractGreeting(const Letter& letter);

/// "Hi Maria," shows how the user greets people, but the name is useless in a letter to somebody else. Returns other
/// facts unchanged.
QString withoutName(QString fact);
} // namespace LetterHabits
