#include "platform/MailAddress.h"

#include <QRegularExpression>
#include <QUrl>

using namespace Qt::StringLiterals;

std::optional<QString> MailAddress::normalized(const QString& address)
{
    static const QRegularExpression unseen(uR"([\p{C}\p{Z}\p{Default_Ignorable_Code_Point}])"_s);
    static const QRegularExpression plainName(uR"(\A[^()<>\[\]:;@\\,"]+\z)"_s);
    QString domain = comparable(address.section(u'@', -1));
    if (domain.endsWith(u'.')) // the name of the root, which a full-width dot brings past the parser
        domain.chop(1);
    QString name = address.section(u'@', 0, -2).normalized(QString::NormalizationForm_KC);
    if (name.startsWith(u'"') && name.endsWith(u'"')) // "ann"@example.com is ann@example.com
        name = name.mid(1, name.size() - 2).remove(u'\\');
    if (unseen.match(address).hasMatch() || !plainName.match(name).hasMatch() || QUrl::toAce(domain).isEmpty())
        return {};
    return name + u'@' + domain;
}

QString MailAddress::comparable(const QString& part)
{
    const qsizetype domain = part.lastIndexOf(u'@') + 1;
    const QString normal = QUrl::fromAce(QUrl::toAce(part.sliced(domain)), QUrl::IgnoreIDNWhitelist);
    return normal.isEmpty() ? part : part.first(domain) + normal;
}
