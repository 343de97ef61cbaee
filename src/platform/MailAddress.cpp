/*
 * Compares email addresses with what people call them, and normalizes them. A complete address is
 * compared as an address, with its domain in a uniform spelling, and anything else is searched for
 * as whole words. `comparable` keeps a domain that it can't convert, whereas `normalized` then
 * returns nothing.
 */
#include "platform/MailAddress.h"

#include "base/text/Text.h"

#include <QRegularExpression>
#include <QUrl>

using namespace Qt::StringLiterals;

namespace {
/// The address in "Ann <ann@example.com>".
QString addressPart(const QString& text)
{
    // Without any brackets, both sections return the whole text, so a bare address works too.
    return text.section(u'<', -1).section(u'>', 0, 0).trimmed();
}

bool containsWholeWords(const QString& text, const QString& phrase)
{
    if (!text.contains(phrase, Qt::CaseInsensitive))
        return false;
    // In languages without spaces between words, a word can start at any character.
    static const QString inWord =
        uR"((?![\p{Han}\p{Hiragana}\p{Katakana}\p{Thai}\p{Lao}\p{Khmer}\p{Myanmar}])[\p{L}\p{M}\p{N}])"_s;
    // One side without an `inWord` character is enough. "Ann" isn't found in "Anna", because
    // letters are on both sides of its end.
    static const QString boundary = u"(?:(?<!%1)|(?!%1))"_s.arg(inWord);
    const QRegularExpression pattern(boundary + QRegularExpression::escape(phrase) + boundary,
                                     QRegularExpression::CaseInsensitiveOption |
                                         QRegularExpression::UseUnicodePropertiesOption);
    return pattern.match(text).hasMatch();
}
} // namespace

bool MailAddress::isReferredToBy(const QString& name) const
{
    return isComplete(name) ? comparable(address).compare(comparable(addressPart(name)), Qt::CaseInsensitive) == 0
                            : containsWholeWords(caseFolded(text()), caseFolded(name.trimmed()));
}

bool MailAddress::isComplete(const QString& text)
{
    const QString address = addressPart(text);
    const qsizetype at = address.indexOf(u'@');
    // Something must be on both sides of the "@", so "@ann" is searched for as a name.
    return at > 0 && at < address.size() - 1;
}

std::optional<QString> MailAddress::normalized(const QString& address)
{
    static const QRegularExpression invisible(uR"([\p{C}\p{Z}\p{Default_Ignorable_Code_Point}])"_s);
    static const QRegularExpression plainName(uR"(\A[^()<>\[\]:;@\\,"]+\z)"_s);
    QString domain = comparable(address.section(u'@', -1));
    if (domain.endsWith(u'.')) // the dot of the root domain; a full-width dot gets past the parser
        domain.chop(1);
    QString name = address.section(u'@', 0, -2).normalized(QString::NormalizationForm_KC);
    if (name.startsWith(u'"') && name.endsWith(u'"')) // "ann"@example.com is ann@example.com
        name = name.mid(1, name.size() - 2).remove(u'\\');
    // Checks the address as it was given, because normalizing turns a no-break space into a plain
    // one. Without an "@", `name` is empty and fails here.
    if (invisible.match(address).hasMatch() || !plainName.match(name).hasMatch() || QUrl::toAce(domain).isEmpty())
        return {};
    return name + u'@' + domain;
}

QString MailAddress::comparable(const QString& part)
{
    // Without an "@", this is 0 and the whole part is taken as a domain, as `normalized` needs it.
    const qsizetype domain = part.lastIndexOf(u'@') + 1;
    const QString normal = QUrl::fromAce(QUrl::toAce(part.sliced(domain)), QUrl::IgnoreIDNWhitelist);
    return normal.isEmpty() ? part : part.first(domain) + normal;
}
