#include "actions/messages/ContactNames.h"

#include "base/Log.h"

using namespace Qt::StringLiterals;

namespace {
QString dialedNumber(QString number)
{
    return number.removeIf([](QChar character) { return !character.isNumber() && character != u'+'; });
}
} // namespace

ContactNames::ContactNames(const QList<Contact>& contacts)
{
    for (const Contact& contact : contacts) {
        const QString fullName = (contact.givenName + u' ' + contact.familyName).trimmed();
        const QString name = fullName.isEmpty() ? contact.nickname : fullName;
        if (name.isEmpty())
            continue;
        for (const QString& number : contact.phoneNumbers)
            m_names.insert(dialedNumber(number), name);
        for (const QString& address : contact.emailAddresses)
            m_names.insert(address.toLower(), name);
    }
    m_names.remove({});
    logLine(u"[Quorin-Contacts] Cached %1 contact entries"_s.arg(m_names.size()));
}

std::optional<QString> ContactNames::resolveContactName(const QString& handle) const
{
    // The digits in "ann110@example.com" aren't a phone number.
    const auto found = m_names.find(handle.contains(u'@') ? handle.toLower() : dialedNumber(handle));
    return found == m_names.end() ? std::nullopt : std::optional(*found);
}

QString ContactNames::bestName(const QString& displayName, const QString& chatIdentifier) const
{
    if (!displayName.isEmpty() && displayName != chatIdentifier && !displayName.startsWith(u'+'))
        return displayName;
    const QString handle = chatIdentifier.section(u";-;"_s, -1);
    return resolveContactName(handle).value_or(handle);
}
