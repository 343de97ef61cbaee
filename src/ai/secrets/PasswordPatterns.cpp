#include "ai/secrets/PasswordPatterns.h"

#include "ai/secrets/SecretPatterns.h"

using namespace Qt::StringLiterals;

namespace {
const QString name =
    uR"((?:(?i:pass(?:w(?:or)?d|code|phrase)|_pass\b|%1(?:pwd?|psk)\b|passw[oö]rt|kennw[oö]rt|mots? de passe|%1mdp|contrase(?:ñ|n\x{303}?)a|senha|palavra-passe|)"
    uR"(wachtwoord|has[łl]o|heslo|парол[ьиа]|parol[aă]|şifre|l[öo]senord|adgangskode|passord|salasana|jelszó|)"
    uR"(κωδικός)|密[码碼]|パスワード|비밀번호|كلمة (?:المرور|السر)|סיסמה))"_s.arg(
        uR"((?:\b|\\n))"_s); // in JSON, the name may follow the "n" of an escaped line break
// Many routers call a Wi-Fi password a key or a code.
const QString nameOrKey =
    uR"((?:%1|(?i:(?:clave|clé|code|codice|chiave|код|ключ) (?:de |del |di |du |от )?(?:wi-?fi|red|rete|sécurité|вайфа)|)"
    uR"((?:wi-?fi|wireless|wlan|wpa[23]?|network)[ -]?(?:code|key|(?:netzwerk)?schlüssel))))"_s.arg(name);
const QString ending = u"[a-zı]{0,3}"_s; // "Lösenordet är", "Wi-Fi şifreniz:"
const QString verb = u"(?:is|was|will be|ist|lautet|heißt|(?:c['’])?est|es|è|é|jest|je|är|er|–|—|-)"_s;

/// Use this inside `[^…]`. Chinese and Japanese text continues right after a password, without a space.
const QString excludedCharacters = uR"(\s"'`\\<>(){}\[\]\x{2E80}-\x{FFFF})"_s;
const QString afterPassword = uR"((?:[\s"'`\\<\x{2E80}-\x{FFFF}]|$))"_s;

/// Requires a digit. Otherwise, every label and every other sentence would match.
QString withLaterDigit(const QString& firstCharacter, const QString& laterCharacter)
{
    return u"%1(?:%2{3,}[0-9]%2*|%2*[0-9]%2{3,})"_s.arg(firstCharacter, laterCharacter);
}

QString withDigit(const QString& firstCharacter, const QString& laterCharacter)
{
    return u"(?:%1|[0-9]%2{4,})"_s.arg(withLaterDigit(firstCharacter, laterCharacter), laterCharacter);
}

// In a sentence, the digit must come after the last hyphen. Excludes "12-digit" and "sha256-hashed".
const QString valueWithLaterDigit =
    uR"((?:[^%1=:]{3,}[0-9][^%1=:-]*|[^%1=:]*[0-9][^%1=:-]{3,}))"_s.arg(excludedCharacters);

/// What only ever comes before a password: in a QR code, in a command, and in FileZilla's list of servers.
const QString certainIntroduction =
    uR"((?:\bWIFI:(?:[^;\n]*;)*P:|\bnmcli [^\n]{1,120} password ["']?|<Pass encoding="base64">))"_s;
const QString quote = uR"((?:["'`„“]|«\s)?)"_s;

// The following patterns match what comes between the name and the password.

/// "**Mot de passe :** `…", "Password for the guests: …", "Passwort (Gäste): …"
QString label()
{
    const QString passwordPurpose = uR"((?: [^.,:;=\n\\`<>\[\]{}]+)?)"_s;
    return ending + passwordPurpose + uR"((?:\*\*)?[ \x{A0}\x{202F}]?(?::(?:\*\*)?[ \t\x{A0}]*|：\s?))"_s + quote;
}

/// "| **Passwort** | `…"
QString cellBefore()
{
    return ending + uR"((?:\*\*)?(?:;|\t| \| ))"_s + quote;
}

const QString passwordPurposeInSentence = uR"((?: \pL{1,4} [^.,:;=\n]*)?)"_s; // not "password manager"

/// "The password for the guests is …", "is as follows: …", or a label with the password in the next line.
QString sentence()
{
    return ending +
           uR"((?: ?:\s?(?:\n|\\n){1,2}|%1(?: %2(?:[^.,:;\n]*:)? |是|は|는 )))"_s.arg(passwordPurposeInSentence, verb) +
           quote;
}

/// "The password is now …", "Das Passwort lautet ab heute …"
QString changeAnnouncement()
{
    return uR"(%1%2 %3(?: \pL+){1,2} )"_s.arg(ending, passwordPurposeInSentence, verb) + quote;
}

/// "<password>…", "<b>Password:</b> …", "<Key>Password</Key><Value>…"
const QString tags = uR"((?:>|:</[^<>\n]*>\s*(?:<[^/<>][^<>\n]*>)?|</Key>\s*<Value[^<>\n]*>))"_s;

/// {"name": "DB_PASSWORD", "value": "…"}, also in YAML, and <input type="password" value="…">
const QString valueOfPair = uR"((?:["'],?\s*|\s+)["']?value["']?[:=]\s?["']?)"_s;

/// INSERT INTO users (name, password) VALUES ('anna', '…')
const QString insertedRow = uR"(["`]?(?:,[^()]*)?\)\s+(?i:values)\s*\([^();]*')"_s;

/// "anna, password …", "anna / password …", "Netflix PW …", "changed the password to …", and "password is" in Polish.
QString withoutSeparator()
{
    const QString change =
        uR"((?i:(?:change|set)[a-z]* (?:\pL+ ){0,3})%1 to|%1 (?:\pL+ ){0,2}(?:changed|set) to|%1 auf)"_s.arg(name);
    return uR"((?:(?:[,;]| /) %1 |(?i:\bpw )|(?:%2) |(?i:has[łl]o)(?: [^.,:;\n]*)? to ))"_s.arg(name, change);
}

/// A name at the beginning of a line without a colon, as on login pages and in notes. Nothing but the password may
/// follow, in the same line or below.
const QString lineWithName =
    uR"((?:(?m:^)|\\n)[ \t]*(?:(?i:wi-?fi|wlan|router)[ -])?%1(?:\s|\\[nr]){1,20})"_s.arg(name);

/// "VNC password …", "log in with the password …". Nothing may follow the password. "Forgot my password Office365" is
/// matched as a whole, so that `SecretScanner` can tell that it isn't one.
const QString nameInLine = uR"((?:(?i:forg[eo]t|lost|oublié|olvidé) (?:\pL+ )?)?%1 )"_s.arg(name);

/// "… is the password for the shop", "use … as your password"
const QString nameAfter =
    uR"( (?:is|as|ist|als) (?:\pL{2,5} ){1,2}%1(?:[.,;!?]| (?:for|to|für|zum)|(?m:$)))"_s.arg(name);

/// Several words, as password managers generate them: "Obvious-Camel-Window"
const QString passphrase = u"(?:(?:[A-Z][a-z]+-){2,}[A-Z][a-z]+|(?:[a-z]+-){3,}[a-z]+)"_s;

/// Groups of four, as in Google's app passwords and on the label of a router. Nothing else is in the line.
const QString groups = uR"((?:(?:[a-z]{4}[ -]){3}[a-z]{4}|(?:[0-9]{4} ?){5}))"_s;
const QString beforeGroups = uR"((?:%1[^\n:=]*[:=\n]["'\s]*))"_s.arg(nameOrKey);
const QString endOfLine = uR"([ \t]*(?:\r?(?m:$)|["'\\]))"_s;

/// "Login: anna / …", "User: anna, pass: …", and the same in the settings of mbsync, which have no colons
const QString user = uR"((?i:(?:\b(?:(?:user|benutzer)(?:name)?|login|e-?mail|credentials|zugangsdaten)|/ ?password))"
                     uR"((?:: ?[^\s:\\]+(?: / |[,;]?(?:\s|\\[nr]){1,2}pass: )| \S+\s+pass(?:wor[dt])? )))"_s;
const QString option = u"--pass(?:wd|word|phrase)? "_s;

const QString afterSpace = uR"((?<!\S))"_s;

/// The rest of a word with a letter and a digit that isn't an address or the name of a file.
QString possibleWord(const QString& condition)
{
    return uR"((?=[^\s/\\:=,;"'`<>(){}\[\]·]{8,32}(?!\S))(?=\S*\pL)(?=\S*\d)%1(?!\S+@\S+\.|\S*\.\w{1,5}(?!\S))\S+)"_s
        .arg(condition);
}
} // namespace

QString PasswordPatterns::mention()
{
    return name;
}

QString PasswordPatterns::wordWithDigit()
{
    return possibleWord({});
}

QString PasswordPatterns::likelyWord()
{
    return afterSpace + possibleWord(uR"((?=\S*(?:\p{Lu}\S*\p{Ll}|\p{Ll}\S*\p{Lu}|[!$%&?^~]\S)))"_s);
}

QString PasswordPatterns::randomWord()
{
    const QString markInside = uR"((?=\S*(?:[\pL\d][!?]+[\pL\d]|\pL&\d|\d&\pL|\p{Ll}&\p{Ll}|[\pL\d]\$+\p{Ll})))"_s;
    const QString appleFormat = uR"((?=\S*\p{Lu})(?:[A-Za-z\d]{6}-){2}[A-Za-z\d]{6}(?!\S))"_s;
    // Names don't have single lowercase letters inside, apart from those in "GeForce-RTX4070Ti", "LEDs-2x5W", and
    // "Budget2027v2".
    const QString singleLetter =
        uR"((?<!\p{Ll})(?!(?<=\p{Lu})\p{Ll}(?:\p{Lu}\p{Ll}|-)|(?<=\d)[vx]\d)\p{Ll}(?!\p{Ll}))"_s;
    const QString mixed = uR"((?=\S*\p{Lu})(?=\S*\pL\d+\pL)(?=\S+%1\S))"_s.arg(singleLetter);
    return afterSpace + possibleWord(u"(?:%1|%2|%3)"_s.arg(markInside, u"(?=%1)"_s.arg(appleFormat), mixed));
}

QString PasswordPatterns::inNotes()
{
    return uR"(%1%2(?: \pL+){0,2} \pL%3)"_s.arg(name, ending, valueWithLaterDigit) + afterPassword;
}

QString PasswordPatterns::introduction()
{
    return u"(?:%1(?:%2)|%3)"_s.arg(
        nameOrKey,
        QStringList{changeAnnouncement(), sentence(), label(), cellBefore(), tags, valueOfPair, insertedRow}.join(u'|'),
        QStringList{withoutSeparator(), certainIntroduction, user, option, lineWithName, beforeGroups, nameInLine}.join(
            u'|'));
}

QString PasswordPatterns::afterName()
{
    const QString variable = u"(?:PASSWORD|PASSWD|PASSPHRASE|_PASS|_PWD|\\bpsk)"_s;
    const QString firstCharacter =
        u"[^%1$%*=:/.]"_s.arg(excludedCharacters); // not a reference, a mask, a comparison, or a path
    const QString laterCharacter = u"[^%1]"_s.arg(excludedCharacters);
    const QString valueInSentence =
        uR"((?:[^%1$%*=:/.-]%2|[0-9][^%1=:-]{4,}))"_s.arg(excludedCharacters, valueWithLaterDigit);
    const QString value = withDigit(firstCharacter, laterCharacter);
    const QString codeQuote = uR"((?:\\?["']))"_s;
    const QStringList afterName{
        u"(?:%1%2|=|%3|%4|%5)%6"_s.arg(assignment, codeQuote, label(), tags, valueOfPair, value),
        cellBefore() + withLaterDigit(u"[^%1$%*=:/.0-9]"_s.arg(excludedCharacters),
                                      laterCharacter), // prices and versions begin with a digit
        sentence() + valueInSentence,
        uR"( ["'„“`])"_s + value,
        insertedRow + withLaterDigit(u"[^%1$%*=:/.0-9]"_s.arg(excludedCharacters), laterCharacter),
        u"(?: is|:) "_s + passphrase,
        changeAnnouncement() + uR"(\pL)"_s + valueWithLaterDigit, // not "in 1Password"
    };
    const QStringList forms{
        u"%1=%2?%3%4{4,}"_s.arg(variable, codeQuote, firstCharacter, laterCharacter),
        u"%1(?:: %2?|%2, ?%2)%3"_s.arg(variable, codeQuote, value),
        u"%1(?:%2)"_s.arg(nameOrKey, afterName.join(u'|')),
        withoutSeparator() + value,
        certainIntroduction + u"[^%1$]%2{3,}"_s.arg(excludedCharacters, laterCharacter),
        // A line of a settings file. In code, a value without quotes is a variable, and has something after it.
        uR"((?:%1|(?i:pass))[ \t]{0,4}=[ \t]{1,4}%2[^;%3]\r?(?m:$))"_s.arg(name, value, excludedCharacters),
        uR"(name=["'][\w.-]*%1["']>%2)"_s.arg(name, value),
        // "Pass" alone may also be a ski pass.
        uR"((?i:(?:\b|_)pass)%1%2%3)"_s.arg(assignment, codeQuote, value),
        user + value,
        option + value,
        value + nameAfter,
    };
    // Versions begin with a digit, and lines of code often end with a mark.
    const QString restOfLine = withLaterDigit(uR"(\pL)"_s, u"[^%1,;]"_s.arg(excludedCharacters));
    return u"(?:(?:%1)%2|(?:(?:%3|%4)%5|%6%7)%8)"_s.arg(forms.join(u'|'), afterPassword, lineWithName, nameInLine,
                                                        restOfLine, beforeGroups, groups, endOfLine);
}

QString PasswordPatterns::alignedHeader()
{
    const QString word = uR"(\pL[\pL\pM'’./-]*)"_s;
    return uR"((?m)^[ \t]*((?:%1 +)*)%2s?((?: +%1)*) *\r?\n)"_s.arg(word, name);
}

QString PasswordPatterns::listHeading()
{
    // Requires the plural. A singular such as "Change password" may be the title of a ticket, with a user's name below
    // it. In some languages, the plural isn't just an ending.
    return uR"((?m)^[ \t#*]*(?:\pL+ ){0,2}(?:(?i:mots de passe|has[łl]a|hesla)s?|%1[a-z]{1,3})(?: \pL+){0,2}[ *:]*\r?\n)"_s
        .arg(name);
}

QString PasswordPatterns::table()
{
    // Header cells are plain words, unlike code and prose. At least one row must have an address or a word with a
    // digit, because prices and numbers of days aren't passwords.
    const QString columnSeparator = u"(?: *; *|[,\t|])"_s;
    const QString proof = uR"((?:://|@|[^\s\d.,;|(-][!#_-]?[0-9]|[0-9][a-z]|[0-9]{4}))"_s;
    const QString cell = uR"("?[\pL_][\pL\pM_ '’./-]*[0-9]?"?)"_s;
    const QString column = uR"("?(?:[\pL_][\pL\pM_ '’./-]*[_ -])?%1s?[0-9]?"?)"_s.arg(name);
    const QString separated =
        uR"((?:^|\s)(?:(?:%1%3)+%2|%2%3%1)(?:%3%1)*(?:%3)?\r?\n)"
        uR"((?:[^\n]*[,;\t|][^\n]*\n)*[^\n]*(?:[,;\t|][^\n]*%4|%4[^\n]*[,;\t|])[^\n]*(?:\n[^\n]*[,;\t|][^\n]*)*)"_s.arg(
            cell, column, columnSeparator, proof);
    const QString markdown =
        uR"(\|[ *]*%1[ *]*(?:\|[^\n]*)?\r?\n[-|+: ]+\r?\n)"
        uR"((?:[^\n]*\|[^\n]*\n)*[^\n]*\|[ *`]*[^ |\n]*%2[^ |\n]* *(?:\|[^\n]*)?(?:\n[^\n]*\|[^\n]*)*)"_s.arg(column,
                                                                                                              proof);
    return separated + u'|' + markdown;
}

QString PasswordPatterns::inRecognizedText()
{
    const QString anyName = u"(?:%1|Naponb)%2"_s.arg(name, ending); // "Пароль" if only English is recognized
    const QString valueCharacter = uR"([^\s"'`\\<>(){}\[\]/=:;,.|-])"_s;
    const QString value =
        uR"(["'“«„]?(?:\pL%1{2,}[0-9]|[0-9]%1{2,}\pL)%1*[.,!?]?["'”»]?(?:\s|$))"_s.arg(valueCharacter);
    const QString columnName = uR"((?:[\pL-]+(?:\.\.\.)?|[^\s\pL\d]+))"_s; // or a line between two columns
    const QString heading =
        uR"((?:^|\n)(?:%1 +)*(?:\pL+-)?%2(?: +%1)*\n+(?:[^\n]* )?%3)"_s.arg(columnName, anyName, value);
    const QString label = uR"((?:^|\n)(?:Chiave|Clave|Clé|Code|Key|Schlüssel):?\s+%1)"_s.arg(value); // of a Wi-Fi
    return uR"(%1[ :](?:[^\n]* )?%2|%3|%4)"_s.arg(anyName, value, heading, label);
}
