/*
 * Recognizes greetings and signatures and saves those that are the user's own. The text of a
 * letter is first matched against patterns for its first line or its last five lines. Then the
 * proof depends on where it came from: a dictated letter must contain the same words in what the
 * user said, and a copied one must carry the user's name from the settings. What passes goes to
 * `saveWithDedup`, which in turn uses `withoutName` to compare greetings.
 */
#include "memory/extractors/LetterHabits.h"

#include "base/text/Courtesies.h"
#include "config/Settings.h"
#include "memory/UserMemoryMaintenance.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
constexpr auto anyCase = QRegularExpression::CaseInsensitiveOption | QRegularExpression::UseUnicodePropertiesOption;

/// Returns only the words, in lowercase, with a space before and after each.
QString wordsOf(const QString& text)
{
    static const QRegularExpression gaps(uR"([^\p{L}\p{N}]+)"_s, QRegularExpression::UseUnicodePropertiesOption);
    return u' ' + text.toLower().replace(gaps, u" "_s).trimmed() + u' ';
}

bool isDictated(const QString& phrase, const LetterHabits::Letter& letter)
{
    // Only call this if `dictated` is set. The spaces around the words prevent partial matches: "
    // hi maria " isn't in " hi mariana ".
    return wordsOf(*letter.dictated).contains(wordsOf(phrase));
}

QStringList userNames()
{
    QStringList names{wordsOf(Settings::shared().casualName()), wordsOf(Settings::shared().formalName())};
    // A name that isn't set turns into two spaces.
    names.removeAll(u"  "_s);
    return names;
}

bool mentionsUser(const QString& line)
{
    const QString text = wordsOf(line);
    const QStringList parts = userNames().join(QString()).split(u' ', Qt::SkipEmptyParts);
    // A single part of the name is enough, so "Hi Lena," and "Dear Ms Fischer," both mention Lena
    // Fischer.
    return std::ranges::any_of(parts, [&](const QString& part) { return text.contains(u' ' + part + u' '); });
}

/// For Lena Fischer, accepts "Lena" or "Lena Fischer, Sales", but not "Lena Berg".
bool isUserName(const QString& line)
{
    const QString text = wordsOf(line);
    const QStringList names = userNames();
    const QStringList parts = names.join(QString()).split(u' ', Qt::SkipEmptyParts);
    const QStringList signedParts = text.split(u' ', Qt::SkipEmptyParts);
    // Only a name of several words may be surrounded by other words. If the casual name "Lena"
    // were enough, "Lena Berg" would pass.
    const auto containsName = [&](const QString& name) { return name.trimmed().contains(u' ') && text.contains(name); };
    return std::ranges::any_of(names, containsName) ||
           (!signedParts.isEmpty() &&
            std::ranges::all_of(signedParts, [&](const QString& part) { return parts.contains(part); }));
}

bool isSignOff(const QString& line, bool isCopied)
{
    static const QRegularExpression signOff(u"^(?:%1|best|(?:many )?thanks|thank you|cheers),?$"_s.arg(signOffs),
                                            anyCase);
    // In a finished text, only the first letter may be a capital: "Many thanks," counts, but "Many
    // Thanks," only does in copied text.
    return line.contains(signOff) && (isCopied || line.mid(1).isLower());
}

// These prefixes are stored as part of the facts. `withoutName` looks for the greeting prefix, so
// with a different one, stored greetings would no longer be recognized as the same.
const QString signaturePrefix = u"Email signature: "_s;
const QString greetingPrefix = u"Preferred greeting: "_s;

struct Signature
{
    QString signOff, name;
};

std::optional<Signature> signatureOf(const LetterHabits::Letter& letter)
{
    // Blank lines, and the empty one after a final line break, count toward the five. They're only
    // removed afterwards, so that a name is found even with a blank line above it.
    QStringList lines = letter.text.section(u'\n', -5).split(u'\n');
    for (QString& line : lines)
        line = line.trimmed();
    lines.removeAll(QString());
    const auto signOff =
        std::ranges::find_if(lines, [&](const QString& line) { return isSignOff(line, !letter.dictated); });
    // If there's no sign-off, or nothing below it, the index is past the end and `value` returns
    // an empty string. So `signOff` is only dereferenced when it points to a line.
    const QString name = lines.value(signOff - lines.begin() + 1);
    // Templates and models leave names such as "[Your Name]" to be filled in.
    const bool isPlaceholder = name.startsWith(u'[') && name.contains(u']');
    return name.isEmpty() || isPlaceholder ? std::nullopt : std::optional(Signature{*signOff, name});
}

/// "Hi Maria," is a greeting, but "Hi Maria, my door code is 4711" is a message.
bool isGreeting(const QString& line)
{
    // Names, and the small words that go with them.
    static const QRegularExpression greeting(
        uR"(^(?i:Hi|Hello|Hey|Dear|Good morning|Good afternoon|Good evening))"
        uR"((?:\s+(?:\p{Lu}[\p{L}.'’-]*|all|and|both|colleagues|de|der|everybody|everyone|la|or|team|the|there|van|von)){1,5}\s*[,!.:]?$)"_s,
        QRegularExpression::UseUnicodePropertiesOption);
    // One to five words must follow the salutation, each capitalized or from the list, and
    // punctuation may only come at the end. A bare "Hi," doesn't match.
    return line.contains(greeting);
}

/// Most letters that people copy were written to them, or to many people, so they don't show the user's habits.
bool isUsersGreeting(const QString& line, const LetterHabits::Letter& letter)
{
    // One of the last five lines has to be the user's name, with or without a sign-off above it.
    return !mentionsUser(line) && std::ranges::any_of(letter.text.section(u'\n', -5).split(u'\n'), isUserName);
}
} // namespace

void LetterHabits::extractEmailSignature(const Letter& letter)
{
    const std::optional<Signature> signature = signatureOf(letter);
    if (!signature)
        return;
    const auto& [signOff, name] = *signature;
    // For a dictated letter, the sign-off and the name must directly follow each other in what the
    // user said.
    if (letter.dictated ? isDictated(signOff + u' ' + name, letter) : isUserName(name))
        UserMemoryMaintenance::saveWithDedup(signaturePrefix + signOff + u'\n' + name, MemoryCategory::emailSignature,
                                             letter.appContext);
}

QString LetterHabits::withoutName(QString fact)
{
    // The second group takes the first word and any lowercase words after it, up to the first
    // capitalized one. "Good morning Maria," becomes "Good morning" and the name, so it equals the
    // result for "Good morning Tom,". "Hi team," has no capitalized name and stays as it is.
    static const QRegularExpression greeting(u"^(%1)(\\S+(?: \\p{Ll}+)*) \\p{Lu}.*$"_s.arg(greetingPrefix),
                                             QRegularExpression::UseUnicodePropertiesOption);
    return fact.replace(greeting, uR"(\1"\2" and the name)"_s);
}

void LetterHabits::extractGreeting(const Letter& letter)
{
    static const QRegularExpression bareGreeting(u"^(Hi|Hello|Hey),?$"_s, anyCase);
    // Without a line break, `indexOf` returns -1, and `left` then returns the whole text.
    const QString line = letter.text.left(letter.text.indexOf(u'\n')).trimmed();
    if (letter.dictated ? (isGreeting(line) || line.contains(bareGreeting)) && isDictated(line, letter)
                        : isGreeting(line) && isUsersGreeting(line, letter))
        UserMemoryMaintenance::saveWithDedup(greetingPrefix + line, MemoryCategory::greeting, letter.appContext);
}
