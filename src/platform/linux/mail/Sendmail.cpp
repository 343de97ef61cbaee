#include "platform/linux/mail/Sendmail.h"

#include "base/process/Process.h"
#include "base/text/Text.h"
#include "platform/linux/mail/GMime.h"

#include <QFileInfo>
#include <QRegularExpression>
#include <QStandardPaths>

using namespace Qt::StringLiterals;
using Mime::Owned;

namespace {
/// The domain makes its id unique in the world.
QByteArray bytesOf(const OutgoingMail& mail, const QString& domain)
{
    Mime::initialize();
    const Owned<GMimeMessage> message(g_mime_message_new(false));
    for (const auto& [type, list] : {std::pair{GMIME_ADDRESS_TYPE_TO, mail.to}, {GMIME_ADDRESS_TYPE_CC, mail.cc}}) {
        for (const auto& [name, address] : list)
            g_mime_message_add_mailbox(message.get(), type, name.toUtf8().constData(), address.toUtf8().constData());
    }
    g_mime_message_set_subject(message.get(), mail.subject.simplified().toUtf8().constData(), "utf-8");

    const Owned<char> id(g_mime_utils_generate_message_id(domain.toUtf8().constData()));
    g_mime_message_set_message_id(message.get(), id.get());

    auto* const whole = GMIME_OBJECT(message.get());
    if (!mail.thread.isEmpty()) {
        const auto setIds = [whole](const char* header, const QStringList& ids) {
            g_mime_object_set_header(whole, header, u"<%1>"_s.arg(ids.join(u"> <")).toUtf8().constData(), nullptr);
        };
        setIds("In-Reply-To", {mail.thread.last()});
        setIds("References", mail.thread);
    }

    const Owned<GMimeTextPart> body(g_mime_text_part_new_with_subtype("plain"));
    // Not by g_mime_text_part_set_text, which converts to a character set of its own choice.
    const QByteArray text = mail.text.toUtf8() + '\n';
    const Owned<GMimeStream> stream(g_mime_stream_mem_new_with_buffer(text.constData(), text.size()));
    const Owned<GMimeDataWrapper> content(
        g_mime_data_wrapper_new_with_stream(stream.get(), GMIME_CONTENT_ENCODING_DEFAULT));
    g_mime_part_set_content(GMIME_PART(body.get()), content.get());
    g_mime_text_part_set_charset(body.get(), "utf-8");
    g_mime_object_encode(GMIME_OBJECT(body.get()), GMIME_ENCODING_CONSTRAINT_7BIT);
    g_mime_message_set_mime_part(message.get(), GMIME_OBJECT(body.get()));
    return Owned<char>(g_mime_object_to_string(whole, nullptr)).get();
}

/// The address from which msmtp sends a mail that names none. Others don't tell theirs.
Task<QString> usualSender(QString program, QStringList arguments, std::stop_token stop)
{
    static const QRegularExpression sender(uR"(^from = (\S+@\S+)$)"_s, QRegularExpression::MultilineOption);
    if (QFileInfo(program).canonicalFilePath().section(u'/', -1) != u"msmtp")
        co_return QString();
    // With a login it would ask for the password here, too.
    arguments = QStringList{u"--pretend"_s, u"--auth=off"_s} + arguments;
    const ProcessResult settings = co_await runProcess({program, arguments}, {.limit = 5s}, stop);
    co_return sender.match(QString::fromUtf8(settings.output)).captured(1);
}
} // namespace

Task<QByteArray> sendBySendmail(OutgoingMail mail, std::chrono::milliseconds limit, std::stop_token stop)
{
    QString program = QStandardPaths::findExecutable(u"sendmail"_s);
    if (program.isEmpty()) // Debian keeps that folder out of a user's PATH
        program = QStandardPaths::findExecutable(u"sendmail"_s, {u"/usr/sbin"_s});
    if (program.isEmpty())
        throw Error(qtTrId("mail.noSendmail"));

    QStringList arguments{u"-i"_s, u"-t"_s};
    if (!mail.from.isEmpty()) // by it the program chooses the account
        arguments << u"-f"_s << mail.from;
    const QString from = mail.from.isEmpty() ? co_await usualSender(program, arguments, stop) : mail.from;
    const QByteArray bytes = bytesOf(mail, from.isEmpty() ? QSysInfo::machineHostName() : from.section(u'@', -1));
    const ProcessResult result =
        co_await runProcess({program, arguments}, {.input = bytes, .joinsErrors = true, .limit = limit}, stop);
    if (result.end != ProcessResult::End::exited)
        throw Error(qtTrId("mail.sendmailInterrupted"));
    if (result.status != 0) {
        const QString words = firstCharacters(QString::fromUtf8(result.output).simplified(), 500);
        throw Error(qtTrId("mail.sendmailFailed").arg(QString::number(result.status), words).trimmed());
    }
    const QByteArray sender = from.isEmpty() ? QByteArray() : "From: " + from.toUtf8() + '\n';
    co_return sender + "Date: " + QDateTime::currentDateTime().toString(Qt::RFC2822Date).toLatin1() + '\n' + bytes;
}
