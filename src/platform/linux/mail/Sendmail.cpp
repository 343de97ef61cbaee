/*
 * Sends emails through the `sendmail` command of this computer, which can belong to different mail
 * programs. `canUseSendmail` finds out which one it is and whether it seems set up to deliver, as
 * far as that program can tell. `sendBySendmail` passes the email to its standard input and
 * returns a copy with a sender and a date. Each call looks for the program again, so neither
 * function depends on the other having run.
 */
#include "platform/linux/mail/Sendmail.h"

#include "base/process/Process.h"
#include "base/text/Text.h"
#include "platform/linux/mail/GMime.h"

#include <QDir>
#include <QRegularExpression>
#include <QStandardPaths>

using namespace Qt::StringLiterals;

namespace {
/// The path of `sendmail`. Empty if it isn't installed.
QString sendmail()
{
    const QString program = QStandardPaths::findExecutable(u"sendmail"_s);
    // On Debian, /usr/sbin isn't in the user's PATH.
    return program.isEmpty() ? QStandardPaths::findExecutable(u"sendmail"_s, {u"/usr/sbin"_s}) : program;
}

/// The program that is really behind the name `sendmail`.
QString kindOf(const QString& program)
{
    // Follows symbolic links: if /usr/sbin/sendmail leads to /usr/bin/msmtp, this is "msmtp".
    return QFileInfo(program).canonicalFilePath().section(u'/', -1);
}

/// The address that msmtp uses if an email doesn't name one. Other programs don't reveal theirs.
Task<QString> defaultSender(QString program, QStringList arguments, std::stop_token stop)
{
    static const QRegularExpression sender(uR"(^from = (\S+@\S+)$)"_s, QRegularExpression::MultilineOption);
    if (kindOf(program) != u"msmtp")
        co_return QString();
    // Turn off authentication, or msmtp would ask for the password even here.
    arguments = QStringList{u"--pretend"_s, u"--auth=off"_s} + arguments;
    const ProcessResult settings = co_await runProcess({program, arguments}, {.limit = 5s}, stop);
    co_return sender.match(QString::fromUtf8(settings.output)).captured(1);
}
} // namespace

Task<bool> canUseSendmail(OutgoingMail mail, std::stop_token stop)
{
    const QString program = sendmail();
    if (program.isEmpty())
        co_return false;
    const QString kind = kindOf(program);
    if (kind == u"msmtp") {
        const QDir config(QStandardPaths::writableLocation(QStandardPaths::GenericConfigLocation));
        // msmtp can't send anything without an account, so one of its configuration files has to
        // exist.
        co_return QFile::exists(QDir::home().filePath(u".msmtprc"_s)) || config.exists(u"msmtp/config"_s) ||
            QFile::exists(u"/etc/msmtprc"_s);
    }
    if (kind == u"exim4") {
        constexpr int isRefused = 2;
        // With -bv, Exim only checks the addresses and sends nothing. The "--" keeps an address
        // that starts with a dash from being read as an option.
        QStringList arguments{u"-bv"_s, u"--"_s};
        for (const MailAddress& recipient : mail.to + mail.cc)
            arguments << recipient.address;
        // Exim returns 2 if an address is refused for good, but 1 if it can't be checked at the
        // moment. The latter is no reason to give up.
        co_return (co_await runProcess({program, arguments}, {.limit = 10s}, stop)).status != isRefused;
    }
    // Postfix has its own `sendmail`.
    if (const QString postconf = QFileInfo(program).dir().filePath(u"postconf"_s); QFile::exists(postconf)) {
        const ProcessResult defaultTransport =
            co_await runProcess({postconf, {u"-h"_s, u"default_transport"_s}}, {.limit = 5s}, stop);
        // Postfix uses the transport "error" to reject emails, so with this default it can't
        // deliver to other computers.
        co_return defaultTransport.succeeded() && !defaultTransport.output.startsWith("error");
    }
    co_return true;
}

Task<QByteArray> sendBySendmail(OutgoingMail mail, std::chrono::milliseconds limit, std::stop_token stop)
{
    const QString program = sendmail();
    // With -i, a line with a single dot doesn't end the email. With -t, the recipients are taken
    // from its headers.
    QStringList arguments{u"-i"_s, u"-t"_s};
    if (!mail.from.isEmpty()) // the program uses this to choose the account
        arguments << u"-f"_s << mail.from;
    const QString from = mail.from.isEmpty() ? co_await defaultSender(program, arguments, stop) : mail.from;
    const QByteArray bytes = Mime::bytesOf(mail, from.isEmpty() ? QSysInfo::machineHostName() : from.section(u'@', -1));
    const ProcessResult result =
        co_await runProcess({program, arguments}, {.input = bytes, .mergesErrors = true, .limit = limit}, stop);
    // If the program was stopped or ran out of time, it has no meaningful exit status.
    if (result.end != ProcessResult::End::exited)
        throw Error(qtTrId("mail.sendmailInterrupted"));
    if (result.status != 0) {
        const QString text = firstCharacters(QString::fromUtf8(result.output).simplified(), 500);
        throw Error(qtTrId("mail.sendmailFailed").arg(QString::number(result.status), text).trimmed());
    }
    // These lines are only in the returned copy. The program was given `bytes` without them.
    const QByteArray sender = from.isEmpty() ? QByteArray() : "From: " + from.toUtf8() + '\n';
    co_return sender + "Date: " + QDateTime::currentDateTime().toString(Qt::RFC2822Date).toLatin1() + '\n' + bytes;
}
