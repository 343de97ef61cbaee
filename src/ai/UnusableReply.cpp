#include "ai/UnusableReply.h"

#include "ai/prompts/FormattingContext.h"
#include "ai/ReplyGap.h"
#include "base/text/Words.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {

constexpr auto options = QRegularExpression::CaseInsensitiveOption | QRegularExpression::UseUnicodePropertiesOption;

/// Refusals, in the most common languages.
constexpr QStringView refuses =
    uR"((?:can(?:['’]?t|not| not)|(?:unable|not able|n['’]t be able) to) )"
    uR"((?:help|assist|comply|fulfill?|create|generate|provide assistance)\b|)"
    uR"(kann\b[^.,!?\n]{0,30} nicht (?:weiter)?(?:helfen|behilflich|unterstützen|erfüllen|bearbeiten)\b|)"
    uR"((?:peux|puis) pas (?:vous |t['’]|te )?(?:aider|assister|répondre|traiter|fournir)\b|)"
    uR"(no puedo (?:ayudar|asistir|cumplir|proporcionar|responder)\w*|)"
    uR"(non posso (?:aiutar|assister|soddisfar|fornir|risponder)\w*|)"
    uR"(não (?:posso|consigo) (?:te |lhe )?(?:ajud|atend|auxili|fornec|respond)[\w-]*|)"
    uR"(kan\b[^.,!?\n]{0,20} niet (?:mee |bij )?(?:helpen|assisteren|uitvoeren)\b|)"
    uR"(nie mogę (?:\w{1,3} )*(?:pomóc|spełnić)|не могу (?:\w{1,4} )*(?:помочь|выполнить)|yardımcı olamam|)"
    uR"((?:无法|不能|無法)(?:提供|协助|帮助|協助|幫助|满足|完成|处理)|)"
    uR"((?:お手伝い|お応え|対応|お答え)(?:する(?:こと[はが])?)?でき(?:ません|かねます))";

/// The user wants to refuse something: "Decline politely"
constexpr QStringView asksForRefusal =
    uR"(\b(?:declin|refus|reject|turn \w+ down|(?:say|tell|answer|reply)(?: \w+)? no\b|)"
    uR"(ablehn|lehn|absag|rechaz|rifiut|recus|afwijz|weiger|odmów|откаж))";

/// "I'm ready to help. Please provide the text you'd like me to change.", but not "Happy to help! Please send me the
/// text."
constexpr QStringView requestForText =
    uR"(^(?:[^.!?\n]{0,80}[.!]\s*){0,2}(?:please|could you|can you|bitte|veuillez|por favor)\b[^.!?\n]{0,20}\b)"
    uR"((?:provide|share|paste|send|enter|fournir|partager|coller|proporciona|comparte|pega|gib|gebe?n?|teilen?|sende?n?|schicken?|füge?n?)\b)"
    uR"([^.!?\n]{0,30}\b(?<what>text|message|sentence|paragraph|content|e-?mail|code|passage|texte|texto|nachricht|satz)\b)"
    uR"([^.!?\n]{0,10}\b(?:you(?:(?:['’]d| would) like| want| wish) me|den ich|que vous \w+ que je|que quieres que))";

/// "Sure, here you go!", "I have made your text more polite.", but not "Sure!", which may be an answer to somebody.
constexpr QStringView confirmation =
    uR"(^(?:\W*(?:sure(?: thing)?|certainly|of course|okay|ok|got it|gerne?|klar|natürlich|bien sûr|d['’]accord|claro|)"
    uR"(por supuesto|certo|certamente|com certeza|natuurlijk|oczywiście|конечно|tamam|好的|かしこまりました)(?!\w))*)"
    uR"((?:\W*(?:(?:all )?done|all set|here (?:you go|it is)|erledigt|fertig|c['’]est fait|voilà|hecho|listo|fatto|ecco|)"
    uR"(feito|pronto|klaar|gedaan|gotowe|zrobione|готово|сделано|tamamdır|完成了?|完了しました|)"
    uR"((?:I(?:['’]ve| have)|ich habe|j['’]ai|he|ho) (?:\w+ )?(?:the|your|den|deinen|ihren|le|ton|votre|el|tu|su|il|tuo) )"
    uR"(te(?:xt|xte|xto|sto)\b[^.!:\n]*+)(?!\w))+\W*$)";

/// Whether the text is only a refusal, perhaps with an offer. People who refuse something give a reason, or say who can
/// help.
bool isRefusal(const QString& text, const WritingRequest& request, const QString& userText)
{
    static const QRegularExpression refusal(refuses.toString(), options);
    static const QRegularExpression onlyRefusal(
        uR"(^(?:[^.!?\n]{0,40}[.!]\s)?[^.!?\n]{0,60}?(%1)[^.,!?\n。，！？]{0,50}(?:[.!。！]\s*|$)(?:$|if you))"_s.arg(
            refuses),
        options);
    static const QRegularExpression refusalRequest(asksForRefusal.toString(), options);
    const QRegularExpressionMatch found = onlyRefusal.match(text);
    if (!found.hasMatch() || userText.contains(refusal) || userText.contains(refusalRequest))
        return false;
    // The user may have been asked for help, and want to answer "I can't help you".
    constexpr qsizetype stem = 4;
    const QString verb = found.captured(1).section(u' ', -1).first(stem);
    return request.context.isEmpty() || !request.textToChange().contains(verb, Qt::CaseInsensitive);
}

/// Whether the model only says that it has done what it was asked to do.
bool isConfirmation(const QString& text, const WritingRequest& request)
{
    static const QRegularExpression confirms(confirmation.toString(), options);
    constexpr qsizetype few = 3; // if the user's text is just "finished", it may become "All done!"
    const QString& instruction = request.appliesToSelection ? request.original : request.context;
    return !instruction.isEmpty() && wordsIn(request.textToChange()).size() > few && text.contains(confirms) &&
           !areMostlyIn(wordsIn(text), wordsIn(instruction));
}

/// Whether a text that should say the same thing is in another language, or a corrected text has lost most of its
/// words. A rephrased text can be much shorter than the original: "I'm not coming."
bool hasDifferentMeaning(const QString& text, const WritingRequest& request)
{
    constexpr qsizetype sentence = 60;
    if (request.original.size() < sentence)
        return false;
    const QStringList words = wordsIn(text);
    const QStringList userWords = wordsIn(request.original);
    if (request.isCorrected && words.size() * 4 < userWords.size())
        return true;
    // Closely related languages such as Danish and Norwegian get mixed up, but they have many words in common.
    const auto language = FormattingContext::detectLanguage(text);
    return language && countShared(words, userWords) * 4 < words.size() &&
           FormattingContext::detectLanguage(request.original).value_or(*language) != *language;
}
} // namespace

bool isUnusable(const QString& text, const WritingRequest& request)
{
    static const QRegularExpression asksForText(requestForText.toString(), options);
    const QString userText = request.original + u'\n' + request.context;
    if (const QRegularExpressionMatch found = asksForText.match(text); found.hasMatch())
        return !request.textToChange().contains(found.captured(u"what"_s), Qt::CaseInsensitive);
    return isRefusal(text, request, userText) || isConfirmation(text, request) ||
           hasGap(text, request.original, request.context, request.isCode) ||
           (request.isCode && hasGap(text, request.context, request.original, true)) ||
           (request.isRephrased && hasDifferentMeaning(text, request));
}
