#pragma once

#include <optional>
#include <QString>

/// Learns how the user begins and ends what they write.
namespace LetterHabits {
/// A model's text is tidy, so less is taken for a sign-off in it, and a bare "Hi," for a greeting.
enum class Source { copied, formatted };

/// The first sign-off in the last five lines, with the name below it.
void extractEmailSignature(const QString& text, const std::optional<QString>& appContext, Source source);
/// The first line, if it greets.
void extractGreeting(const QString& text, const std::optional<QString>& appContext, Source source);
} // namespace LetterHabits
