#include "platform/linux/mail/MailProgram.h"

#include "base/Error.h"

#include <QProcess>
#include <QUrl>
#include <unistd.h>

using namespace Qt::StringLiterals;

namespace {
QByteArray encoded(const QList<MailAddress>& addresses)
{
    QByteArrayList list;
    for (const MailAddress& each : addresses)
        list << QUrl::toPercentEncoding(each.address, "@");
    return list.join(',');
}

QString mailtoAddress(const OutgoingMail& mail)
{
    QByteArrayList fields{"subject=" + QUrl::toPercentEncoding(mail.subject.simplified())};
    if (!mail.cc.isEmpty())
        fields << "cc=" + encoded(mail.cc);
    if (!mail.thread.isEmpty())
        fields << "In-Reply-To=" + QUrl::toPercentEncoding(u"<%1>"_s.arg(mail.thread.last()));
    fields << "body=" + QUrl::toPercentEncoding(QString(mail.text).remove(u'\r').replace(u'\n', u"\r\n"_s));
    return QString::fromLatin1("mailto:" + encoded(mail.to) + '?' + fields.join('&'));
}
} // namespace

Task<> openInMailProgram(OutgoingMail mail, std::stop_token stop)
{
    // On some desktops xdg-open runs for as long as the mail program, which must outlive this call and Quorin. So the
    // process has no owner, and one that is still running after a while has found a program.
    auto* const opener = new QProcess;
    opener->setStandardInputFile(QProcess::nullDevice());
    opener->setStandardOutputFile(QProcess::nullDevice());
    opener->setStandardErrorFile(QProcess::nullDevice());
    opener->setChildProcessModifier([] { ::setsid(); });

    const FirstEvent opened;
    const auto end = [opener, opened](bool hasOpened) {
        opened(hasOpened);
        opener->deleteLater();
    };
    QObject::connect(opener, &QProcess::errorOccurred, [end] { end(false); });
    QObject::connect(opener, &QProcess::finished, [end](int status) { end(status == 0); });
    callAfter(5s, opener, [opened] { opened(true); });
    const std::stop_callback stopped(stop, [opened] { opened(false); });
    opener->start(u"xdg-open"_s, {mailtoAddress(mail)});
    if (!co_await opened.future())
        throw Error(stop.stop_requested() ? qtTrId("mail.stopped") : qtTrId("mail.noMailProgram"));
}
