/*
 * Looks for a greeting and a signature in copied text. The text must be long enough, both settings
 * must allow learning, and the source must match a row in the table of writing apps. That row
 * gives the format that the learned habit is tied to. `LetterHabits` then applies its rules for
 * copied text, because `dictated` isn't set.
 */
#include "memory/extractors/ClipboardMemoryExtractor.h"

#include "ai/prompts/TextFormat.h"
#include "config/Settings.h"
#include "memory/extractors/LetterHabits.h"
#include "memory/UserMemoryMaintenance.h"
#include "platform/KnownApplications.h"

namespace {
/// Recognizes a writing app by its kind or its identifier.
struct WritingApplications
{
    // If this is empty, only the identifiers can match, because an empty optional doesn't equal
    // any kind.
    std::optional<ApplicationKind> kind;
    std::initializer_list<QStringView> identifiers;
    // Empty for apps in which people write all sorts of text. What is learned there applies to
    // every format.
    std::optional<TextFormat::Kind> format;
};

const WritingApplications writingApplications[] = {
    {ApplicationKind::mail, {u"com.apple.mail", u"com.microsoft.Outlook"}, TextFormat::email},
    {ApplicationKind::slack, {u"com.tinyspeck.slackmacgap"}, TextFormat::slack},
    {ApplicationKind::message, {u"com.apple.MobileSMS"}, TextFormat::message},
    {ApplicationKind::notes,
     {u"com.apple.Notes", u"com.microsoft.Word", u"notion.id", u"libreoffice-writer"},
     TextFormat::notes},
    {{},
     {u"org.mozilla.firefox", u"com.google.Chrome", u"Chromium", u"com.apple.Safari", u"com.linear",
      u"com.basecamp.hey"},
     {}},
};
} // namespace

void ClipboardMemoryExtractor::extract(const QString& text, const QString& sourceAppBundleId)
{
    // Exactly 50 characters aren't enough: the shortened text must really be shorter than the
    // whole.
    const bool isLongEnough = firstCharacters(text, 50).size() < text.size();
    if (!Settings::shared().clipboardStyleLearningEnabled() || !isLongEnough || !UserMemoryMaintenance::canLearn())
        return;
    const ApplicationKind kind = applicationOfClass(sourceAppBundleId).kind;
    // The first matching row wins, so an app whose kind is known gets that row's format before the
    // browsers are checked.
    const auto source = std::ranges::find_if(writingApplications, [&](const WritingApplications& row) {
        return row.kind == kind || std::ranges::find(row.identifiers, sourceAppBundleId) != row.identifiers.end();
    });
    if (source == std::end(writingApplications))
        return;
    const LetterHabits::Letter letter{text, source->format ? std::optional(TextFormat(*source->format).name())
                                                           : std::nullopt};
    // Signatures are only learned from email apps. Text from a browser has no format, so it only
    // goes through the check for a greeting.
    if (source->format == TextFormat::email)
        LetterHabits::extractEmailSignature(letter);
    LetterHabits::extractGreeting(letter);
}
