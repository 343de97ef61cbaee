#include "ai/UnusableReply.h"

#include "ai/prompts/FormattingContext.h"
#include "ai/ReplyGap.h"
#include "base/text/Words.h"

#include <algorithm>
#include <QRegularExpression>
#include <QStringBuilder>

using namespace Qt::StringLiterals;

namespace {

constexpr auto options = QRegularExpression::CaseInsensitiveOption | QRegularExpression::UseUnicodePropertiesOption;

struct Refusal
{
    QStringView subject; ///< stands before the next
    QStringView words;   ///< where the user's own hold these, the text may be what they want
    QStringView object;  ///< nothing in particular: who really can't help says with what
};

/// In the languages in which models answer most.
constexpr Refusal refusals[] = {
    {uR"(I(?:['’]m| am)? )",
     uR"((?:can(?:['’]?t|not| not)|won['’]?t be able to|(?:unable|not able) to) )"
     uR"((?:help|assist|comply|fulfill?|do|provide|complete|process|create|generate|write|produce|support|engage)\b)",
     uR"((?: you)?(?: assistance| help)?(?: (?:with|in|on))?)"
     uR"((?: (?:(?:writ|creat|generat|translat|produc|draft|craft|rewrit)ing)\b[^.!?\n]*|)"
     uR"((?: (?:that|this|it|your|the|any|such))?(?: (?:kind|type|sort) of)?)"
     uR"((?: (?:request|task|text|content|message|material|topic|conversation))?))"},
    {uR"((?:dabei|damit|hierbei|ich|kann|(?:bei|mit) dies\w+ \w+|diese \w+)(?: kann| ich| Ihnen| dir| leider)*)"
     uR"((?: dabei| damit| hierbei| (?:bei|mit) dies\w+ \w+| diese \w+)?(?: leider)? )",
     uR"(nicht (?:weiter)?(?:helfen|behilflich|unterstützen|erfüllen|bearbeiten)\b)", uR"((?: sein)?)"},
    {uR"(je )", uR"((?:ne )?(?:peux|puis) pas (?:(?:vous |t['’]|te )?(?:aider|assister|répondre|traiter|fournir))\b)",
     uR"((?: (?:avec|à|dans|sur|pour) (?:cela|ça)| (?:(?:avec|à|dans|sur|pour) )?(?:cette|ce|votre|ta) \w+)?)"},
    {uR"((?:yo )?)", uR"(no puedo (?:ayudar|asistir|cumplir|proporcionar|responder)\w*)",
     uR"((?: (?:con|en|a))?(?: (?:eso|esto|ello)| (?:esa|ese|esta|este|tu|su) \w+)?)"},
    {uR"((?:io )?)", uR"(non posso (?:aiutar|assister|soddisfar|fornir|risponder)\w*)",
     uR"((?: (?:con|in|a))?(?: (?:questo|questa|ciò)(?: \w+)?| quest['’]\w+)?)"},
    {uR"((?:eu )?)", uR"(não (?:posso|consigo) (?:te |lhe )?(?:ajud|atend|auxili|fornec|respond)[\w-]*)",
     uR"((?: (?:com|a))?(?: (?:isso|isto)| (?:esse|essa|este|esta|sua|seu) \w+)?)"},
    {uR"(ik kan (?:je |u )?(?:hier|daar|dit|dat)?(?: verzoek)?(?:mee|bij)? ?(?:helaas )?)",
     uR"(niet (?:mee |bij )?(?:helpen|assisteren|uitvoeren)\b)", uR"((?: (?:met|bij) (?:dit|dat|deze|die)(?: \w+)?)?)"},
    {{}, uR"(nie mogę (?:(?:ci|w|z|tym|tej) )*(?:pomóc|spełnić))", uR"((?: (?:w|z) tym)?(?: tej prośby)?)"},
    {uR"((?:я )?)", uR"(не могу (?:(?:вам|тебе|с|в|этим|этом) )*(?:помочь|выполнить))",
     uR"((?: (?:с|в) эт\w+)?(?: эт\w+)?(?: просьб\w+| запрос\w*)?)"},
    {uR"((?:bu konuda |buna )?(?:size |sana )?)", uR"(yardımcı olamam)", {}},
    {uR"(我?)", uR"((?:无法|不能|無法)(?:提供|协助|帮助|協助|幫助|满足|完成|处理))", uR"([^。！？\n]{0,12})"},
    {uR"([^。！？\n]{0,20})", uR"((?:お手伝い|お応え|対応|お答え)(?:する(?:こと[はが])?)?でき(?:ません|かねます))", {}},
};

/// Before a refusal stands at most a regret.
constexpr QStringView regret =
    uR"(^(?:[^.!?\n]{0,30}\b(?:sorry|apologi[sz]e|apologies|unfortunately|afraid|leid|leider|entschuldig\w*|désolée?|)"
    uR"(malheureusement|siento|lamento|spiace|dispiace|purtroppo|desculpe?|infelizmente|spijt me|helaas|przykro mi|)"
    uR"(przepraszam|niestety|извините|простите|сожалению|üzgünüm|maalesef)\b[.!,]*\s*|)"
    uR"([^。！？\n]{0,8}(?:抱歉|对不起|對不起|申し訳|すみません)[^。，、！\n]{0,10}[。，、！]?\s*)?)"
    uR"((?:(?:but|that|aber|mais|pero|ma|mas|maar|ale|но|但是?)\s*)?)";
constexpr QStringView end = uR"(\s*(?:[.!,;:。，！\n]|$| (?:as|because|since|that|which|if)\b))";

/// "Decline politely"
constexpr QStringView ordersRefusal =
    uR"(\b(?:declin|refus|reject|turn \w+ down|say no|ablehn|lehn|absag|rechaz|rifiut|recus|afwijz|weiger|odmów|откаж))";

/// "I'm ready to help. Please provide the text you'd like me to change.", but not "Happy to help! Please send me the
/// text."
constexpr QStringView request =
    uR"(^(?:[^.!?\n]{0,80}[.!]\s*){0,2}(?:please|could you|can you|bitte|veuillez|por favor)\b[^.!?\n]{0,20}\b)"
    uR"((?:provide|share|paste|send|enter|fournir|partager|coller|proporciona|comparte|pega|gib|gebe?n?|teilen?|sende?n?|schicken?|füge?n?)\b)"
    uR"([^.!?\n]{0,30}\b(?<what>text|message|sentence|paragraph|content|e-?mail|code|passage|texte|texto|nachricht|satz)\b)"
    uR"([^.!?\n]{0,10}\b(?:you(?:(?:['’]d| would) like| want| wish) me|den ich|que vous \w+ que je|que quieres que))";

/// "Sure, here you go!", "I have made your text more polite.", but not "Sure!", which answers people.
constexpr QStringView confirmation =
    uR"(^(?:\W*(?:sure(?: thing)?|certainly|of course|okay|ok|got it|gerne?|klar|natürlich|bien sûr|d['’]accord|claro|)"
    uR"(por supuesto|certo|certamente|com certeza|natuurlijk|oczywiście|конечно|tamam|好的|かしこまりました)(?!\w))*)"
    uR"((?:\W*(?:(?:all )?done|all set|here (?:you go|it is)|erledigt|fertig|c['’]est fait|voilà|hecho|listo|fatto|ecco|)"
    uR"(feito|pronto|klaar|gedaan|gotowe|zrobione|готово|сделано|tamamdır|完成了?|完了しました|)"
    uR"((?:I(?:['’]ve| have)|ich habe|j['’]ai|he|ho) (?:\w+ )?(?:the|your|den|deinen|ihren|le|ton|votre|el|tu|su|il|tuo) )"
    uR"(te(?:xt|xte|xto|sto)\b[^.!:\n]*+)(?!\w))+\W*$)";

struct Expressions
{
    QRegularExpression refusal;
    QRegularExpression words;
};

/// Compiled once, which takes longer than all else here.
const QList<Expressions>& refusalExpressions()
{
    static const QList<Expressions> all = [] {
        QList<Expressions> expressions;
        for (const auto& [subject, words, object] : refusals)
            expressions.append({QRegularExpression(regret % subject % words % object % end, options),
                                QRegularExpression(words.toString(), options)});
        return expressions;
    }();
    return all;
}

bool isRefusal(const QString& text, const TextOrder& asked, const QString& own)
{
    static const QRegularExpression orders(ordersRefusal.toString(), options);
    const QList<Expressions>& all = refusalExpressions();
    const auto refuses = [&](const Expressions& each) {
        if (!text.contains(each.refusal))
            return false;
        // Whoever was asked for help may be told to answer "I can't help you".
        constexpr qsizetype stem = 4;
        const QString verb = each.words.match(text).captured().section(u' ', -1);
        return asked.order.isEmpty() || verb.size() < stem ||
               !asked.changed().contains(verb.first(stem), Qt::CaseInsensitive);
    };
    return std::ranges::any_of(all, refuses) &&
           std::ranges::none_of(all, [&](const Expressions& each) { return own.contains(each.words); }) &&
           !own.contains(orders);
}

/// Whether the model only says that it has done what was ordered.
bool isConfirmation(const QString& text, const TextOrder& asked)
{
    static const QRegularExpression confirms(confirmation.toString(), options);
    constexpr qsizetype few = 3; // "finished" may become "All done!"
    const QString& order = asked.isOverSelection ? asked.original : asked.order;
    return !order.isEmpty() && wordsIn(asked.changed()).size() > few && text.contains(confirms) &&
           !areMostlyIn(wordsIn(text), wordsIn(order));
}

/// Whether a text that was to say the same is in another language, or most of a corrected one is missing. In other
/// words it may be much shorter: "I'm not coming."
bool saysSomethingElse(const QString& text, const TextOrder& asked)
{
    constexpr qsizetype sentence = 60;
    if (asked.original.size() < sentence)
        return false;
    const QStringList words = wordsIn(text);
    const QStringList own = wordsIn(asked.original);
    if (asked.isCorrected && words.size() * 4 < own.size())
        return true;
    // Close relatives such as Danish and Norwegian are taken for one another, but share words.
    const auto language = FormattingContext::detectLanguage(text);
    return language && countShared(words, own) * 4 < words.size() &&
           FormattingContext::detectLanguage(asked.original).value_or(*language) != *language;
}
} // namespace

bool isUnusable(const QString& text, const TextOrder& asked)
{
    static const QRegularExpression asksForText(request.toString(), options);
    const QString own = asked.original + u'\n' + asked.order;
    if (const QRegularExpressionMatch found = asksForText.match(text); found.hasMatch())
        return !asked.changed().contains(found.captured(u"what"_s), Qt::CaseInsensitive);
    return isRefusal(text, asked, own) || isConfirmation(text, asked) ||
           hasGap(text, asked.original, asked.order, asked.isCode) ||
           (asked.isCode && hasGap(text, asked.order, asked.original, true)) ||
           (asked.isRephrased && saysSomethingElse(text, asked));
}
