#include "ai/secrets/PasswordPatterns.h"

#include "ai/secrets/SecretPatterns.h"

using namespace Qt::StringLiterals;

namespace {
// The words of some twenty languages.
const QString name =
    uR"((?:(?i:passw(?:or)?d|\bpwd?\b|passwort|kennwort|mot de passe|\bmdp|contrase(?:ñ|n\x{303}?)a|senha|palavra-passe|)"
    uR"(wachtwoord|has[łl]o|heslo|парол[ьиа]|parol[aă]|şifre|l[öo]senord|adgangskode|passord|salasana|jelszó|)"
    uR"(κωδικός)|密[码碼]|パスワード|비밀번호|كلمة (?:المرور|السر)|סיסמה))"_s;
const QString ending = u"[a-zı]{0,3}"_s; // "Lösenordet är", "Wi-Fi şifreniz:"
const QString whatFor = u"(?: (?:for|of|für|zum|vom|de|du|des|pour|del|para|da|do|per|di|voor|для|от|к) [^.,:;\n]*)?"_s;
const QString is = u"(?:is|was|ist|lautet|heißt|est|es|è|é|jest|je|är|er|–|—|-)"_s;

/// Inside `[^…]`. Chinese and Japanese go on behind a password without a blank.
const QString noSign = uR"(\s"'`\\<>(){}\[\]\x{2E80}-\x{FFFF})"_s;
const QString end = uR"((?:[\s"'`\\\x{2E80}-\x{FFFF}]|$))"_s;

/// Without the digit every label and every second sentence would count.
QString withDigitLater(const QString& first, const QString& rest)
{
    return u"%1(?:%2{3,}[0-9]%2*|%2*[0-9]%2{3,})"_s.arg(first, rest);
}

QString withDigit(const QString& first, const QString& rest)
{
    return u"(?:%1|[0-9]%2{4,})"_s.arg(withDigitLater(first, rest), rest);
}

const QString wiFiCode = uR"(\bWIFI:(?:[^;\n]*;)*P:)"_s; // the text of a QR code
const QString quote = uR"((?:["'`„“]|«\s)?)"_s;

/// "**Mot de passe :** `…"
QString label()
{
    return name + ending + uR"((?:\*\*)?[ \x{A0}\x{202F}]?(?::(?:\*\*)?[ \t\x{A0}]*|：\s?))"_s + quote;
}

/// "| **Passwort** | `…"
QString cellBefore()
{
    return name + ending + uR"((?:\*\*)?(?:;|\t| \| ))"_s + quote;
}

/// "The password for the guests is …", "is as follows: …", or a label with the password in the next line.
QString sentence()
{
    const QString verb = uR"((?: %1(?:[^.,:;\n]*:)? |是|は|는 ))"_s.arg(is);
    return name + ending + uR"((?: ?:\s?\n|%1%2))"_s.arg(whatFor, verb) + quote;
}
} // namespace

QString PasswordPatterns::introduction()
{
    return u"(?:%1|%2|%3|%4)"_s.arg(sentence(), label(), cellBefore(), wiFiCode);
}

QString PasswordPatterns::named()
{
    const QString variable = u"(?:PASSWORD|PASSWD|_PASS|_PWD)"_s;
    const QString first = u"[^%1$%*=:/.]"_s.arg(noSign); // not a reference, a mask, a comparison or a path
    const QString rest = u"[^%1]"_s.arg(noSign);
    // Not "12-digit" or "sha256-hashed", as sentences go on.
    const QString said = withDigit(u"[^%1$%*=:/.-]"_s.arg(noSign), u"(?:[^%1=:-]|-[0-9])"_s.arg(noSign));
    const QString value = withDigit(first, rest);
    const QString codeQuote = uR"((?:\\?["']))"_s;
    const QStringList forms{
        u"%1=%2?%3%4{4,}"_s.arg(variable, codeQuote, first, rest),
        u"%1: %2?%3"_s.arg(variable, codeQuote, value),
        u"%1(?:%2%3|=)%4"_s.arg(name, assignment, codeQuote, value),
        wiFiCode + rest + u"{4,}"_s,
        label() + value,
        cellBefore() + withDigitLater(u"[^%1$%*=:/.0-9]"_s.arg(noSign), rest), // prices and versions begin with one
        sentence() + said,
    };
    return u"(?:%1)"_s.arg(forms.join(u'|')) + end;
}

QString PasswordPatterns::table()
{
    // Header cells are plain words, which tells them from code and prose. One of the rows has an address or a word with
    // a digit: prices and numbers of days are no passwords.
    const QString next = u"(?: *; *|[,\t])"_s;
    const QString proof = uR"((?:://|@|[^\s\d.,;|(-][!#_-]?[0-9]|[0-9][a-z]|[0-9]{4}))"_s;
    const QString cell = uR"("?[\pL_][\pL\pM_ '’./-]*[0-9]?"?)"_s;
    const QString column = uR"("?(?:[\pL_][\pL\pM_ '’./-]*[_ -])?%1s?[0-9]?"?)"_s.arg(name);
    const QString separated =
        uR"((?:^|\s)(?:(?:%1%3)+%2|%2%3%1)(?:%3%1)*(?:%3)?\r?\n)"
        uR"((?:[^\n]*[,;\t][^\n]*\n)*[^\n]*(?:[,;\t][^\n]*%4|%4[^\n]*[,;\t])[^\n]*(?:\n[^\n]*[,;\t][^\n]*)*)"_s.arg(
            cell, column, next, proof);
    const QString markdown =
        uR"(\|[ *]*%1[ *]*(?:\|[^\n]*)?\r?\n[-|+: ]+\r?\n)"
        uR"((?:[^\n]*\|[^\n]*\n)*[^\n]*\|[ *`]*[^ |\n]*%2[^ |\n]* *(?:\|[^\n]*)?(?:\n[^\n]*\|[^\n]*)*)"_s.arg(column,
                                                                                                              proof);
    return separated + u'|' + markdown;
}

QString PasswordPatterns::recognized()
{
    const QString anyName = u"(?:%1|Naponb)%2"_s.arg(name, ending); // "Пароль", where only English is recognised
    const QString sign = uR"([^\s"'`\\<>(){}\[\]/=:;,.|-])"_s;
    const QString value = uR"(["'“«„]?(?:\pL%1{2,}[0-9]|[0-9]%1{2,}\pL)%1*[.,!?]?["'”»]?(?:\s|$))"_s.arg(sign);
    const QString heading =
        uR"((?:^|\n)(?:[\pL-]+ +)*(?:\pL+-)?%1(?: +[\pL-]+)*\n+(?:[^\n]* )?%2)"_s.arg(anyName, value);
    return uR"(%1[ :](?:[^\n]* )?%2|%3)"_s.arg(anyName, value, heading);
}
