#pragma once

#include "ai/prompts/AgreedWord.h"
#include "ai/prompts/FormalityLevel.h"
#include "ai/prompts/TextFormat.h"
#include "ai/prompts/ToneStyle.h"
#include "base/text/ProgrammingLanguage.h"
#include "config/JudgmentPath.h"

#include <QVariantMap>

/// Which background information the model may get along with the request. `finishedPrompt` describes what else decides
/// about that.
enum class Background {
    none,
    code,      ///< only matching parts of the user's files, because other people will read or run the result
    knowledge, ///< what the user's files say about it
    personal,  ///< also learned facts and the text on the screen, for texts in the user's name
};

/// Information that goes with every request to a model: where the text will be used, and how the user wants it.
struct FormattingContext
{
    QString appName;
    TextFormat appType = TextFormat::defaultFormat;
    FormalityLevel formalityLevel = FormalityLevel::automatic;
    QVariantMap userPreferences;
    ProgrammingLanguage programmingLanguage = ProgrammingLanguage::unknown;
    QString fileName;
    std::optional<QString> selectedCode;
    ToneStyle toneStyle = ToneStyle::automatic;
    std::optional<QString> detectedInputLanguage;
    Background background = Background::none;
    /// What the request is about, if its text is mostly instructions. Each of these is searched for in the user's
    /// files.
    QStringList subjects;
    /// The keywords that the model may use in its reply.
    QList<AgreedWord> agreedWords;
    /// Set if the answer may be judged.
    std::optional<JudgmentPath> judgmentPath;
    /// In tokens, if the caller knows it better than `AnswerLength`.
    std::optional<int> longestAnswer;
    /// Whether it's worth having the model reason before it answers a raw prompt, which can take a minute.
    bool isWorthReasoning = false;

    bool operator==(const FormattingContext&) const = default;

    /// The English name of the text's language. Nothing if the text is too short or too mixed to be sure: with a wrong
    /// name, the model would answer in that language.
    static std::optional<QString> detectLanguage(const QString& text);
};
