#include "ai/secrets/PasswordPatterns.h"

#include "ai/secrets/SecretPatterns.h"

using namespace Qt::StringLiterals;

namespace {
const QString name =
    uR"((?:(?i:passw(?:or)?d|passwort|kennwort|mot de passe|\bmdp|contrase(?:ñ|n\x{303}?)a|senha|palavra-passe|)"
    uR"(wachtwoord|has[łl]o|heslo|пароль|парола|parol[aă]|şifre|l[öo]senord|adgangskode|passord|salasana|jelszó|)"
    uR"(κωδικός)|密[码碼]|パスワード|비밀번호|كلمة (?:المرور|السر)|סיסמה))"_s;

/// Inside `[^…]`. Chinese and Japanese go on behind a password without a blank.
const QString noSign = uR"(\s"'`\\<>(){}\[\]\x{2E80}-\x{FFFF})"_s;
const QString end = uR"((?:[\s"'`\\\x{2E80}-\x{FFFF}]|$))"_s;

/// Without the digit every label and every second sentence would count.
QString withDigit(const QString& first, const QString& rest)
{
    return u"(?:%1(?:%2{3,}[0-9]%2*|%2*[0-9]%2{3,})|[0-9]%2{4,})"_s.arg(first, rest);
}

/// "**Mot de passe :** `…"
QString label()
{
    return name + uR"((?:\*\*)?[ \x{A0}\x{202F}]?(?::(?:\*\*)?[ \t\x{A0}]+|：\s?)`?)"_s;
}

/// "The password for the guests is …"
QString sentence()
{
    const QString whatFor =
        u"(?: (?:for|of|für|zum|vom|de|du|des|pour|del|para|da|do|per|di|voor|do|для|от|к) [^.,:;\n]*)?"_s;
    const QString is = uR"((?: (?:is|was|ist|lautet|est|es|è|é|jest|är|er|–|—) |是|は|는 )(?:["'`„“]|«\s)?)"_s;
    return name + whatFor + is;
}
} // namespace

QString PasswordPatterns::introduction()
{
    return u"(?:%1|%2)"_s.arg(label(), sentence());
}

QString PasswordPatterns::named()
{
    const QString variable = u"(?:PASSWORD|PASSWD|_PASS|_PWD)"_s;
    const QString first = u"[^%1$%*=/.]"_s.arg(noSign); // not a reference, a mask, a comparison or a path
    const QString rest = u"[^%1]"_s.arg(noSign);
    const QString quote = uR"((?:\\?["']))"_s;
    // Not "12-digit" or "sha256-hashed", as sentences go on.
    const QString said = withDigit(u"[^%1$%*=/.-]"_s.arg(noSign), u"(?:[^%1-]|-[0-9])"_s.arg(noSign));
    return u"(?:%1=%2?%3%4{4,}|(?:%1: %2?|%5(?:%6%2|=)|%7)%8|%9)"_s.arg(
               variable, quote, first, rest, name, assignment, label(), withDigit(first, rest), sentence() + said) +
           end;
}

QString PasswordPatterns::table()
{
    // Header cells are plain words, which tells them from code and prose. One of the rows has a digit or an address.
    const QString cell = uR"("?[\pL_][\pL\pM_ '’./-]*[0-9]?"?)"_s;
    const QString column = uR"("?(?:[\pL_][\pL\pM_ '’./-]*[_ -])?%1s?[0-9]?"?)"_s.arg(name);
    const QString separated =
        uR"((?:^|\s)(?:(?:%1[,;\t])+%2|%2[,;\t]%1)(?:[,;\t]%1)*[,;\t]?\r?\n)"
        uR"((?:[^\n]*[,;\t][^\n]*\n)*[^\n]*[,;\t][^\n]*(?:://|[0-9])[^\n]*(?:\n[^\n]*[,;\t][^\n]*)*)"_s.arg(cell,
                                                                                                            column);
    const QString markdown =
        uR"(\|[ *]*%1[ *]*(?:\|[^\n]*)?\r?\n[-|+: ]+\r?\n)"
        uR"((?:[^\n]*\|[^\n]*\n)*[^\n]*\|[ *`]*[^ |\n]*[0-9][^ |\n]* *(?:\|[^\n]*)?(?:\n[^\n]*\|[^\n]*)*)"_s.arg(
            column);
    return separated + u'|' + markdown;
}

QString PasswordPatterns::recognized()
{
    const QString anyName = u"(?:%1|Naponb)"_s.arg(name); // "Пароль", where only English is recognised
    const QString sign = uR"([^\s"'`\\<>(){}\[\]/=:;,.|-])"_s;
    const QString value = uR"(["'“«„]?(?:\pL%1{2,}[0-9]|[0-9]%1{2,}\pL)%1*[.,!?]?["'”»]?(?:\s|$))"_s.arg(sign);
    const QString heading =
        uR"((?:^|\n)(?:[\pL-]+ +)*(?:\pL+-)?%1(?: +[\pL-]+)*\n+(?:[^\n]* )?%2)"_s.arg(anyName, value);
    return uR"(%1[ :](?:[^\n]* )?%2|%3)"_s.arg(anyName, value, heading);
}
