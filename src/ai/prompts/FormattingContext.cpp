#include "ai/prompts/FormattingContext.h"

#include "ai/prompts/LanguageHelper.h"
#include "platform/Desktop.h"

#include <cld2/public/compact_lang_det.h>
#include <cld2/public/encodings.h>

std::optional<QString> FormattingContext::detectLanguage(const QString& text)
{
    const QByteArray bytes = text.toUtf8();
    // Knowing the user's language helps to distinguish closely related ones such as Danish and Norwegian.
    const QByteArray preferred = Desktop::shared().preferredLanguages().join(u',').toUtf8();
    const CLD2::CLDHints hints{preferred.constData(), nullptr, CLD2::UNKNOWN_ENCODING, CLD2::UNKNOWN_LANGUAGE};
    constexpr bool isPlainText = true;
    CLD2::Language languages[3];
    int percentages[3];
    double scores[3];
    int letterBytes = 0;
    bool isReliable = false;
    const CLD2::Language language =
        CLD2::ExtDetectLanguageSummary(bytes.constData(), int(bytes.size()), isPlainText, &hints, 0, languages,
                                       percentages, scores, nullptr, &letterBytes, &isReliable);

    // With only two words, the detected language is often wrong.
    constexpr int minBytes = 16;
    const QString name = LanguageHelper::englishName(QString::fromLatin1(CLD2::LanguageCode(language)));
    if (!isReliable || letterBytes < minBytes || name.isEmpty())
        return std::nullopt;
    return name;
}
