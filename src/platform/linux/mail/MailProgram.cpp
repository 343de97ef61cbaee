#include "platform/linux/mail/MailProgram.h"

#include "base/Error.h"
#include "platform/Desktop.h"
#include "platform/linux/mail/GMime.h"

#include <QCoreApplication>
#include <QProcess>
#include <QTemporaryFile>
#include <QUrl>
#include <unistd.h>

using namespace Qt::StringLiterals;

namespace {
QByteArray encoded(const QList<MailAddress>& addresses)
{
    QByteArrayList list;
    for (const MailAddress& address : addresses)
        list << QUrl::toPercentEncoding(address.address, "@");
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

/// Returns false if the program can't be started or fails at once, or if a stop is requested.
Task<bool> start(QString program, QStringList arguments, std::stop_token stop)
{
    // Some of these commands run as long as the email program does, which has to outlive this call and Quorin. For that
    // reason, nothing owns the process, and if it's still running after a while, that counts as a success.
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
    opener->start(program, arguments);
    co_return co_await opened.future();
}
} // namespace

Task<> openInMailProgram(OutgoingMail mail, std::stop_token stop)
{
    const QString address = mailtoAddress(mail);
    // If there's no email program, xdg-open would open the address in a browser.
    if (!co_await Desktop::shared().hasProgramFor(QUrl(address)) || !co_await start(u"xdg-open"_s, {address}, stop))
        throw Error(stop.stop_requested() ? qtTrId("mail.stopped") : qtTrId("mail.noMailProgram"));
}

Task<bool> openInThunderbird(OutgoingMail mail, ThunderbirdProfile thunderbird, std::stop_token stop)
{
    // Only this Thunderbird reads the file, and it may need a while to start.
    auto* const file = new QTemporaryFile(thunderbird.outbox + u"/Quorin-XXXXXX.eml"_s, QCoreApplication::instance());
    callAfter(5min, file, [file] { file->deleteLater(); });
    const QByteArray sender = mail.from.isEmpty() ? QByteArray() : "From: " + mail.from.toUtf8() + '\n';
    const QByteArray bytes = "X-Unsent: 1\n" + sender + Mime::bytesOf(mail, u"localhost"_s);
    if (!file->open() || file->write(bytes) != bytes.size() || !file->flush())
        co_return false;
    co_return co_await start(thunderbird.command.first(), thunderbird.command.sliced(1) << file->fileName(), stop);
}
