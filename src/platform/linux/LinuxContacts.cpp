/*
 * Reads contacts from the vCard files in a folder and its subfolders. `inFolder` collects the
 * files and decodes their text, and `parseVCards` goes through the lines while filling one card,
 * which BEGIN clears and END adds to the list. A file that can't be read is logged and skipped, so
 * the others still count.
 */
#include "base/Files.h"
#include "base/Log.h"
#include "base/TextFiles.h"
#include "platform/Contacts.h"

#include <QDirIterator>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
/// Splits a value at its semicolons, and removes the escapes.
QStringList componentsOf(QStringView value)
{
    // Starts with one empty component, so `value[0]` in `parseVCards` exists even if a property
    // has no value.
    QStringList components(1);
    for (qsizetype at = 0; at < value.size(); ++at) {
        // An escaped character never splits the value: "Smith\;Jones;Ann" gives "Smith;Jones" and
        // "Ann". An escaped line break becomes a space, and a lone backslash at the end is
        // dropped.
        if (value[at] == u';')
            components.emplaceBack();
        else if (value[at] == u'\\' && ++at < value.size())
            components.last() += value[at].toLower() == u'n' ? QChar(u' ') : value[at];
        else if (at < value.size())
            components.last() += value[at];
    }
    return components;
}

/// Decodes names with accents the way phones export them (vCard 2.1): "M=C3=BCller".
QString fromQuotedPrintable(const QString& value)
{
    return TextFiles::decoded(QByteArray::fromPercentEncoding(value.toUtf8(), '=')).value_or(QString());
}

/// Skips cards without an end: if a card is cut off, half a phone number could be somebody else's.
QList<Contact> parseVCards(QString text)
{
    static const QRegularExpression fold(uR"(\n[ \t])"_s);
    QList<Contact> contacts;
    Contact card;
    QString formattedName;
    // Long lines are folded by a line break and a space or tab. Carriage returns must go first,
    // because the pattern expects the line break alone.
    QStringList lines = text.remove(u'\r').remove(fold).split(u'\n');
    while (!lines.isEmpty()) {
        QString line = lines.takeFirst(); // "item1.TEL;TYPE=cell:+49 30 1234"
        const QString head = line.section(u':', 0, 0).toUpper();
        // "ITEM1.TEL;TYPE=CELL" loses its parameters and then its group, which leaves "TEL".
        const QString property = head.section(u';', 0, 0).section(u'.', -1);
        const bool isQuoted = head.contains(u"QUOTED-PRINTABLE");
        while (isQuoted && line.endsWith(u'=')) { // the value continues on the next line
            line.chop(1);
            if (!lines.isEmpty())
                line += lines.takeFirst();
        }
        QStringList value = componentsOf(line.section(u':', 1).trimmed());
        // Decoded only after the split, so that an encoded semicolon (=3B) stays within its
        // component.
        if (isQuoted)
            std::ranges::transform(value, value.begin(), fromQuotedPrintable);
        if (property == u"BEGIN") {
            card = {};
            formattedName.clear();
        } else if (property == u"N") {
            card.familyName = value[0];
            // `value(1)` gives an empty string if there's only a family name, where `[1]` would be
            // out of range.
            card.givenName = value.value(1);
        } else if (property == u"FN") {
            formattedName = value[0];
        } else if (property == u"NICKNAME") {
            card.nickname = value[0];
        } else if (property == u"TEL") {
            card.phoneNumbers << value[0];
        } else if (property == u"EMAIL") {
            card.emailAddresses << value[0];
        } else if (property == u"END") {
            // Decided only at the end of the card, because FN may come before or after the other
            // names.
            if (card.givenName.isEmpty() && card.familyName.isEmpty() && card.nickname.isEmpty())
                card.givenName = formattedName; // the only name that is required in a vCard
            contacts << card;
        }
    }
    return contacts;
}
} // namespace

QList<Contact> Contacts::inFolder(const QString& folder)
{
    QStringList files;
    // An empty or relative path would be searched from the working directory, so it gives no
    // contacts instead.
    if (QDir::isAbsolutePath(folder)) {
        for (QDirIterator found(folder, {u"*.vcf"_s}, QDir::Files, QDirIterator::Subdirectories); found.hasNext();)
            files << found.next();
    }
    // The iterator promises no order. Sorting keeps the order of the contacts the same each time.
    files.sort();

    QList<Contact> contacts;
    for (const QString& file : files) {
        try {
            contacts << parseVCards(TextFiles::decoded(readFile(file)).value_or(QString()));
        } catch (const FileError&) {
            logLine(u"Skipped a file that can't be read"_s);
        }
    }
    return contacts;
}
