/*
 * Builds the prompts that ask a model to name a screenshot, checks whether the screenshot's text
 * may be sent to it, and makes file names from free text. Both prompts contain the text if there
 * is any, and otherwise ask for one word based on the image's labels. `fallbackFilename` passes
 * the application's name through `sanitizeFilename`, so it follows the same rules as any other
 * name.
 */
#include "screenshots/ScreenshotNaming.h"

#include "ai/models/OwnComputers.h"
#include "ai/secrets/SecretSearch.h"
#include "base/text/Text.h"

#include <QFileInfo>
#include <unicode/uchar.h>

using namespace Qt::StringLiterals;

namespace {
constexpr qsizetype maxTextLength = 500;
constexpr qsizetype maxNameLength = 80;

// Begins in lowercase because it continues a sentence in both prompts. It ends with a line break,
// so that each prompt can add its own rules to the list.
constexpr auto rules = "generate a short, descriptive filename.\n\nRules:\n"
                       "- Use 2-3 words separated by hyphens\n"
                       "- Only lowercase letters, numbers, and hyphens\n"
                       "- Describe the content, not that it's a screenshot\n"
                       "- Do not include a file extension\n"_L1;

QString textBlock(const QString& text)
{
    return u"Screenshot text content:\n%1\n"_s.arg(firstCharacters(text, maxTextLength));
}

QString subjectRequest(const QString& hint, const QStringList& labels)
{
    return u"What is the main subject of this image? Reply with one lowercase word only. No explanation.\n\n%1: %2\n"_s
        .arg(hint, labels.join(u", "_s));
}

// Expects one visible character, which may consist of several code points but must not be empty.
// Only single code points pass: a to z, and whatever Unicode considers numeric, such as "7" or
// "²". An "é" is rejected whether it's one code point or an "e" with a combining accent.
bool isLetterOrNumber(QStringView character)
{
    const QList<uint> codePoints = character.toUcs4();
    const uint first = codePoints.first();
    return codePoints.size() == 1 &&
           ((first >= 'a' && first <= 'z') || u_getIntPropertyValue(UChar32(first), UCHAR_NUMERIC_TYPE) != U_NT_NONE);
}
} // namespace

Task<bool> ScreenshotNaming::maySend(ScreenshotContent content, std::shared_ptr<AIService> aiService)
{
    if (OwnComputers::isOwnModel(*aiService))
        co_return true;
    // Either check can forbid sending. The second one has to be awaited, and is skipped if the
    // first has already found something.
    co_return !mayHaveSecret(content.text) && (co_await secretsIn(content.text)).isEmpty();
}

QString ScreenshotNaming::servicePrompt(const ScreenshotContent& content, const QString& appName)
{
    if (content.text.isEmpty())
        return subjectRequest(u"Image classification hints (raw machine labels)"_s, content.labels);
    return u"You are a file naming assistant. Given the text visible in a screenshot and the application it was taken "
           u"in, "
           "%1- Preserve exact spelling of names from the text\n- Return ONLY the filename, nothing else\n\n"
           "Application: %2\n%3"_s.arg(rules, appName, textBlock(content.text));
}

QString ScreenshotNaming::organizerPrompt(const ScreenshotContent& content)
{
    if (content.text.isEmpty())
        return subjectRequest(u"Image classification hints"_s, content.labels);
    return u"You are a file naming assistant. Given the text visible in a screenshot, "
           "%1- Return ONLY the filename, nothing else\n\n%2"_s.arg(rules, textBlock(content.text));
}

FormattingContext ScreenshotNaming::formattingContext(std::optional<JudgmentPath> judgmentPath)
{
    return {.appName = u"Quorin"_s,
            .appType = TextFormat::rawPrompt,
            .judgmentPath = judgmentPath,
            .maxAnswerLength = 50,
            .isInBatch = true};
}

QString ScreenshotNaming::sanitizeFilename(const QString& text)
{
    const QString lower = text.toLower().remove(u".png"_s); // small models often add it
    const QList<qsizetype> boundaries = characterBoundaries(lower, lower.size());
    QString name;
    // Two neighboring boundaries enclose one character, so the loop starts at the second boundary.
    for (qsizetype index = 1; index < boundaries.size(); ++index) {
        const QString character = lower.sliced(boundaries[index - 1], boundaries[index] - boundaries[index - 1]);
        if (isLetterOrNumber(character))
            name += character;
        else if ((character == u" " || character == u"-") && !name.isEmpty() && !name.endsWith(u'-'))
            name += u'-';
    }
    // Shortening may leave a hyphen at the end, so the hyphen is removed afterwards. There can't
    // be more than one.
    name = firstCharacters(name, maxNameLength);
    return name.endsWith(u'-') ? name.chopped(1) : name;
}

QString ScreenshotNaming::fallbackFilename(const QString& appName, const QDateTime& time)
{
    const QString name = sanitizeFilename(appName);
    // "Text Editor" on March 7, 2024 at 9:41 gives "text-editor-screenshot-2024-03-07-0941".
    return u"%1-screenshot-%2"_s.arg(name.isEmpty() ? u"app"_s : name, time.toString(u"yyyy-MM-dd-HHmm"));
}

QString ScreenshotNaming::withExtensionOf(const QString& path, const QString& name)
{
    // In "Screenshot 2024-03-07 at 9.41.07", the last digits aren't an extension.
    const QString extension = QFileInfo(path).suffix();
    // For the name "red-car", the path "a.PNG" gives "red-car.PNG", and a path without an
    // extension gives "red-car". The test for an empty extension must come first, because `front`
    // needs a character.
    return extension.isEmpty() || !extension.front().isLetter() ? name : name + u'.' + extension;
}
