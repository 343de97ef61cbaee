#pragma once

#include "ai/prompts/FormalityLevel.h"
#include "ai/prompts/ReplyKeyword.h"
#include "ai/prompts/TextFormat.h"
#include "ai/prompts/ToneStyle.h"
#include "base/text/ProgrammingLanguage.h"
#include "config/JudgmentPath.h"

#include <QVariantMap>

/// Which background information the model may get along with the request. For the other conditions, see
/// `finishedPrompt`.
enum class Background {
    none,
    code,      ///< only matching parts of the user's files, because other people will read or run the result
    knowledge, ///< what the user's files say about the subject
    personal,  ///< also learned facts and the text on the screen, for anything written in the user's name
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
    /// What the request is about, if its text is mostly instructions. Quorin searches the user's files for each
    /// subject.
    QStringList subjects;
    /// Whether the user may have written only the name of the text they want: "packing list for Berlin."
    bool mayNameText = false;
    /// The keywords that the model may use in its reply.
    QList<ReplyKeyword> replyKeywords;
    /// A question about the model's answer to the same request. It goes below the instruction, so that a local model
    /// still has the rest in its cache. A `rawPrompt` has to include its own.
    QString followUp;
    /// The feature that the answer is for, if the judge may review it.
    std::optional<JudgmentPath> judgmentPath;
    /// The longest answer, in tokens. Set this if the caller has a better estimate than `AnswerLength`.
    std::optional<int> maxAnswerLength;
    /// Whether the answer has to be a JSON object. Only Ollama enforces that, so the prompt has to say so, too.
    bool isJson = false;
    /// Whether it's worth having the model reason before it answers a raw prompt, which can take a minute.
    bool benefitsFromReasoning = false;
    /// Whether this is one of many requests in a row. They must not use up the requests that the user needs.
    bool isInBatch = false;
    /// Whether the user reads the answer in a window, so that it may come from the web. `AIService` sets this.
    bool isAnswerToUser = false;

    bool operator==(const FormattingContext&) const = default;

    /// The English name of the text's language. Empty if the text is too short or mixes too many languages to be sure,
    /// because a model that is told the wrong language answers in it.
    static std::optional<QString> detectLanguage(const QString& text);
};
