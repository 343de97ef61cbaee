#pragma once

#include <optional>
#include <QString>

/// Learns how the user begins and ends what they write.
namespace LetterHabits {
/// For a text that a model has finished, `dictated` is what the user said: a greeting or signature that isn't in it is
/// the model's habit. Such a text is tidy, so less is taken for a sign-off in it, and a bare "Hi," for a greeting.
/// Without it, the text was copied and may be anybody's: it teaches only when the user's name stands below it, and a
/// greeting only when it greets somebody else.
struct Letter
{
    QString text;
    std::optional<QString> appContext;
    std::optional<QString> dictated = {};
};

/// The first sign-off in the last five lines, with the name below it.
void extractEmailSignature(const Letter& letter);
/// The first line, if it greets and says nothing else.
void extractGreeting(const Letter& letter);

/// Whether a fact is a signature without any name of the user's, or greets the user: earlier versions also learned from
/// strangers' letters.
bool isSomebodyElses(const QString& fact);

/// Before the line, in a fact.
inline constexpr QStringView greetingPrefix = u"Preferred greeting: ";
/// "Hi Maria," is one, "Hi Maria, my door code is 4711" a message.
bool isGreeting(const QString& line);
} // namespace LetterHabits
