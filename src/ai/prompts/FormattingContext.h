#pragma once

#include "ai/prompts/AgreedWord.h"
#include "ai/prompts/FormalityLevel.h"
#include "ai/prompts/TextFormat.h"
#include "ai/prompts/ToneStyle.h"
#include "base/text/ProgrammingLanguage.h"
#include "config/JudgmentPath.h"

#include <QVariantMap>

/// What the model may be told beside the request. `finishedPrompt` tells who else decides.
enum class Background {
    none,
    code,      ///< for what others will read or run: only what in the user's files has to do with it
    knowledge, ///< what the user's files say about it
    personal,  ///< learned facts and the text on the screen, too: for texts that are written in the user's name
};

/// What every request to a model carries: where its text will land, and how the user wants it.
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
    /// What the request is about, where its text is mostly an instruction: knowledge is searched for each of these.
    QStringList subjects;
    /// What the reply may be in place of a text.
    QList<AgreedWord> agreedWords;
    /// Set when the answer may be judged.
    std::optional<JudgmentPath> judgmentPath;
    /// In tokens, where the asker knows better than `AnswerLength`.
    std::optional<int> longestAnswer;
    /// Whether the answer to a raw prompt gains by reasoning before it, which can take a minute.
    bool isWorthReasoning = false;

    bool operator==(const FormattingContext&) const = default;

    /// The English name of the text's language; none when the text is too short or too mixed to tell, since a wrong
    /// name would have the answer written in that language.
    static std::optional<QString> detectLanguage(const QString& text);
};
