/*
 * Converts names between free text, code and labels. `from` is the base for code: `typeFrom` and
 * `toAscii` build on it, and `withoutMarks` falls back to `toAscii`. In the other direction,
 * `words` splits a name at its changes of case, `inWords` joins the words to a phrase, and
 * `asLabel` capitalizes that.
 */
#include "codegen/names/Identifier.h"

#include "base/text/Text.h"
#include "codegen/names/AppIdentifier.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
QString capitalized(QString word)
{
    if (!word.isEmpty())
        word.front() = word.front().toUpper();
    return word;
}
} // namespace

QString Identifier::from(const QString& text)
{
    static const QRegularExpression piece(uR"([\p{L}\p{Nd}_][\p{L}\p{Mn}\p{Mc}\p{Nd}_]*)"_s);
    static const QRegularExpression leadingDigits(uR"(^(\p{Nd}+)(.*))"_s);
    static const QRegularExpression letter(uR"(\p{L})"_s);
    QString name;
    for (const QRegularExpressionMatch& match : piece.globalMatch(text))
        name += name.isEmpty() ? match.captured() : capitalized(match.captured());
    // "3d model" is first joined to 3dModel and then becomes dModel3. "42" has no letter, so the
    // result is empty.
    return name.contains(letter) ? name.replace(leadingDigits, u"\\2\\1"_s) : QString();
}

QString Identifier::typeFrom(const QString& text)
{
    // Capitalizes last, because `from` may have moved digits away from the front: "3d model" gives
    // DModel3.
    return capitalized(from(text));
}

QString Identifier::toAscii(const QString& name)
{
    // If the apostrophe stayed, `from` would split there and turn "Den'gi" into DenGi.
    static const QRegularExpression marks(u"^_+|'"_s); // "Den'" for "День"
    const QString ascii = from(AppIdentifier::ascii(AppIdentifier::toLatin(name)).remove(marks));
    if (!ascii.isEmpty())
        return ascii;
    // Some alphabets, such as Khmer, have no Latin form that ICU knows.
    QString codes;
    // Each UTF-16 unit becomes "u" and its hex code, so "ក" gives u1780. As "u" isn't a hex digit,
    // different names keep different codes.
    for (const QChar letter : name)
        codes += u'u' + QString::number(letter.unicode(), 16);
    return codes;
}

QString Identifier::withoutMarks(const QString& name)
{
    static const QRegularExpression mark(uR"(\p{M})"_s);
    // Composing first saves letters such as "é", which have a single character. Only a mark that's
    // still separate sends the whole name to ASCII.
    const QString composed = name.normalized(QString::NormalizationForm_C);
    return composed.contains(mark) ? toAscii(composed) : composed;
}

QString Identifier::variableFrom(const QString& type)
{
    // The type must not be empty, since `first(1)` and `sliced(1)` need a character.
    return inLowerCase(type.first(1)) + type.sliced(1);
}

QString Identifier::snakeCaseKey(QString name)
{
    static const QRegularExpression capital(u"([A-Z])"_s);
    const QString key = name.replace(capital, u"_\\1"_s).toLower();
    // A capital at the start leaves an underscore in front: "OrderItem" becomes "_order_item",
    // then order_item.
    return key.startsWith(u'_') ? key.sliced(1) : key;
}

QStringList Identifier::words(const QString& name)
{
    // Digits belong to a short word, as in "co2" and "mp3", but not to a longer one, as in "per100".
    static const QRegularExpression boundary(
        uR"([_ ]|(?<=[\p{Ll}\p{Nd}])(?=\p{Lu})|(?<=\p{Lu})(?=\p{Lu}\p{Ll})|(?<=\p{L}\p{Ll}{2})(?=\p{Nd}))"_s);
    QStringList words = name.split(boundary, Qt::SkipEmptyParts);
    for (QString& word : words)
        word = inLowerCase(word);
    return words;
}

QString Identifier::inWords(const QString& name)
{
    static const QRegularExpression gluedEnd(u"(?<=ed|lent|paid|sent|sold|bought)(at|by|from|on|to)$"_s);
    QStringList words = Identifier::words(name);
    for (QString& word : words) {
        // Single letters are exempt, or the "b" of "planB" would count as an abbreviation.
        if (word.size() > 1 && name.contains(word.toUpper()))
            word = word.toUpper(); // ISBN
    }
    return words.join(u' ').replace(gluedEnd, u" \\1"_s);
}

QString Identifier::asLabel(const QString& name)
{
    const QString words = inWords(name);
    // Unlike the words, the name still has the dot of a Turkish "İ".
    const QString first = name.startsWith(u'İ') ? name.first(1) : words.first(1).toUpper();
    // Needs a name with at least one word; "_" alone would leave nothing to take the first letter
    // from.
    return first + words.sliced(1);
}

bool Identifier::isSame(const QString& name, const QString& other)
{
    // "due_date" and "DueDate" both become duedate. Spaces still count, so "due date" is
    // different.
    return caseFolded(QString(name).remove(u'_')) == caseFolded(QString(other).remove(u'_'));
}
