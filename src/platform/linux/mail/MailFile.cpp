/*
 * Parses an email from a file, or from a block of headers, into a GMime message, from which the
 * accessors read addresses, dates, ids, text and invitations on demand. Both factory functions
 * initialize GMime first and share one parse step, which cuts overlong headers while the parser is
 * reading them. An email from a file is parsed twice if its subject or sender contains raw bytes
 * above 0x7F, since the character set that explains them is only known once the body has been
 * found.
 */
#include "platform/linux/mail/MailFile.h"

#include "base/Files.h"
#include "base/TextFiles.h"
#include "platform/linux/mail/HtmlText.h"

#include <algorithm>
#include <fcntl.h>
#include <QFile>
#include <unistd.h>

using Mime::Owned;

namespace {
// In bytes. The text comes before the attachments, which are what makes an email large.
constexpr off_t maxMailSize = 32 << 20;
constexpr qsizetype maxTextSize = 1 << 20;
constexpr qsizetype maxHeaderSize = 1 << 20; // GMime copies a character set's name to the stack, which could overflow

// Searches depth-first and returns the first text part of this subtype that isn't an attachment,
// or null. A null part fails both type checks, so callers may pass the body of an empty message.
GMimeTextPart* textPart(GMimeObject* part, const char* subtype)
{
    if (GMIME_IS_MULTIPART(part)) {
        for (int index = 0; index < g_mime_multipart_get_count(GMIME_MULTIPART(part)); ++index) {
            if (auto* const found = textPart(g_mime_multipart_get_part(GMIME_MULTIPART(part), index), subtype))
                return found;
        }
    }
    const bool isText = GMIME_IS_TEXT_PART(part) && !g_mime_part_is_attachment(GMIME_PART(part)) &&
                        g_mime_content_type_is_type(g_mime_object_get_content_type(part), "text", subtype);
    return isText ? GMIME_TEXT_PART(part) : nullptr;
}

/// Many emails contain characters, such as the euro sign, that aren't in the character set they name, but in a superset
/// of it.
QByteArray charsetOf(GMimeTextPart* part)
{
    // Other names pass through unchanged. No superset is itself a name in this table, so applying
    // the function to its own result changes nothing.
    constexpr std::pair<const char*, const char*> supersets[] = {
        {"iso-8859-1", "windows-1252"}, {"ks_c_5601-1987", "cp949"}, {"euc-kr", "cp949"},
        {"shift_jis", "cp932"},         {"gb2312", "gb18030"},
    };
    const char* const charset = part ? g_mime_text_part_get_charset(part) : nullptr;
    for (const auto& [name, superset] : supersets) {
        if (qstricmp(charset, name) == 0)
            return superset;
    }
    return charset;
}

GMimeTextPart* calendarPart(GMimeMessage* message)
{
    return textPart(message ? g_mime_message_get_mime_part(message) : nullptr, "calendar");
}

QString textOf(GMimeTextPart* part)
{
    // This changes the part inside the message, so a later call sees the superset. It has to
    // precede the conversion, which reads the part's character set.
    if (const QByteArray charset = charsetOf(part); !charset.isEmpty())
        g_mime_text_part_set_charset(part, charset);
    const Owned<char> converted(part ? g_mime_text_part_get_text(part) : nullptr);
    const QByteArrayView bytes(converted.get());
    // If GMime doesn't know the character set, it returns the bytes unchanged.
    const bool isComplete = bytes.size() <= maxTextSize;
    // The cut can fall inside a multi-byte character, so the decoder is told whether the text is
    // complete.
    const auto text = TextFiles::decoded((isComplete ? bytes : bytes.first(maxTextSize)).toByteArray(), isComplete);
    return text.value_or(QString()).remove(u'\r').trimmed();
}

/// Some older programs don't encode the header, but write it in the text's character set without saying so.
bool hasUnencodedHeader(GMimeMessage* message)
{
    const auto isBare = [message](const char* name) {
        GMimeHeader* const header =
            g_mime_header_list_get_header(g_mime_object_get_header_list(GMIME_OBJECT(message)), name);
        // Only the raw value tells the two cases apart. Once decoded, a correctly encoded header
        // can contain such bytes too.
        const QByteArrayView value(header ? g_mime_header_get_raw_value(header) : nullptr);
        return std::ranges::any_of(value, [](char byte) { return static_cast<unsigned char>(byte) > 0x7F; });
    };
    return isBare("Subject") || isBare("From");
}

/// Shortens a header that is too long. Lists of addresses share one limit if they have the same name. `value` is the
/// parser's own copy, which the parser reads after this call.
void shortenHeader(GMimeParser*, const char* name, const char* value, gint64, gpointer listLengths)
{
    static const QByteArrayList lists{"from", "sender", "reply-to", "to", "cc", "bcc"};
    const qsizetype length = qstrlen(value);
    qsizetype room = maxHeaderSize;
    if (const QByteArray list = QByteArray(name).toLower(); lists.contains(list)) {
        // With a limit of 100 bytes, "To" headers of 70 and 50 bytes keep 70 and 30, and a third
        // keeps nothing. Full lengths are added up, so the sum can exceed the limit, and the room
        // has to be clamped to 0.
        qsizetype& usedLength = (*static_cast<QHash<QByteArray, qsizetype>*>(listLengths))[list];
        room = std::max<qsizetype>(0, Mime::maxListSize - usedLength);
        usedLength += length;
    }
    if (length > room)
        const_cast<char*>(value)[room] = '\0';
}

Owned<GMimeMessage> parse(GMimeStream* stream, GMimeFormat format, const char* charsetOfHeader = nullptr)
{
    // UTF-8 comes first because text in another character set is seldom valid UTF-8, and
    // ISO-8859-1 last because it accepts every byte. Without a character set for the header, the
    // null would end the list early, so the list isn't used then.
    const char* charsets[] = {"utf-8", charsetOfHeader, "iso-8859-1", nullptr};
    const std::unique_ptr<GMimeParserOptions, decltype(&g_mime_parser_options_free)> options(
        g_mime_parser_options_new(), &g_mime_parser_options_free);
    if (charsetOfHeader)
        g_mime_parser_options_set_fallback_charsets(options.get(), charsets);
    // Goes back to the stream's lower bound, so that the same stream can be parsed a second time.
    g_mime_stream_reset(stream);
    const Owned<GMimeParser> parser(g_mime_parser_new_with_stream(stream));
    g_mime_parser_set_format(parser.get(), format);
    // Each pass needs a new table. With the lengths of the first pass, the second would cut the
    // address lists too early.
    QHash<QByteArray, qsizetype> lengths;
    g_mime_parser_set_header_regex(parser.get(), "", shortenHeader, &lengths); // matches every header
    return Owned<GMimeMessage>(g_mime_parser_construct_message(parser.get(), options.get()));
}
} // namespace

MailFile MailFile::fromHeaders(const QByteArray& headers)
{
    Mime::initialize();
    const Owned<GMimeStream> stream(g_mime_stream_mem_new_with_buffer(headers.constData(), headers.size()));
    MailFile file;
    file.m_message = parse(stream.get(), GMIME_FORMAT_MESSAGE);
    return file;
}

std::optional<MailFile> MailFile::open(const QString& path, std::optional<qint64> mboxOffset)
{
    // O_NONBLOCK keeps the call from waiting for a writer if the path is a named pipe.
    const int descriptor = ::open(QFile::encodeName(path).constData(), O_RDONLY | O_CLOEXEC | O_NONBLOCK);
    if (descriptor < 0 && errno == ENOENT)
        return {};
    if (descriptor < 0)
        throw FileError(FileError::Kind::failed, path, qt_error_string(errno));

    Mime::initialize();
    const off_t size = std::max<off_t>(::lseek(descriptor, 0, SEEK_END), 0);
    // If the mbox has become shorter than the offset, the range is empty instead of invalid.
    const off_t start = std::clamp<off_t>(mboxOffset.value_or(0), 0, size);
    // The stream owns the descriptor and closes it. For an offset of 10 MiB in an mbox of 100 MiB,
    // it covers 10 to 42 MiB.
    const Owned<GMimeStream> stream(
        g_mime_stream_fs_new_with_bounds(descriptor, start, std::min(size, start + maxMailSize)));
    // What counts is whether an offset was passed, not its value, because the first email in an
    // mbox is at 0.
    const GMimeFormat format = mboxOffset ? GMIME_FORMAT_MBOX : GMIME_FORMAT_MESSAGE;
    MailFile file;
    file.m_message = parse(stream.get(), format);
    if (!file.m_message || !hasUnencodedHeader(file.m_message.get()))
        return file;
    GMimeObject* const body = g_mime_message_get_mime_part(file.m_message.get());
    GMimeTextPart* const plain = textPart(body, "plain");
    if (const QByteArray charset = charsetOf(plain ? plain : textPart(body, "html")); !charset.isEmpty())
        file.m_message = parse(stream.get(), format, charset.constData());
    return file;
}

const char* MailFile::header(const char* name) const
{
    return m_message ? g_mime_object_get_header(GMIME_OBJECT(m_message.get()), name) : nullptr;
}

MailAddress MailFile::sender() const
{
    const auto authors = Mime::addressesOf(m_message ? g_mime_message_get_from(m_message.get()) : nullptr);
    // If no address can be parsed, the whole header serves as the name, and the address stays
    // empty.
    return authors.isEmpty() ? MailAddress{.name = QString::fromUtf8(header("From")).simplified()} : authors.first();
}

QList<MailAddress> MailFile::replyTo() const
{
    auto people = Mime::addressesOf(m_message ? g_mime_message_get_reply_to(m_message.get()) : nullptr);
    people.removeIf([](const MailAddress& person) { return !person.address.contains(u'@'); });
    return people;
}

// Servers add their headers at the top, so a "Delivered-To" above the first "Received" comes from
// the last server. The first one that matches someone in "To" or "Cc" is used.
QString MailFile::deliveredTo() const
{
    if (!m_message)
        return {};
    const QList<MailAddress> recipients = Mime::addressesOf(g_mime_message_get_to(m_message.get())) +
                                          Mime::addressesOf(g_mime_message_get_cc(m_message.get()));
    QString deliveryAddress;
    GMimeHeaderList* const headers = g_mime_object_get_header_list(GMIME_OBJECT(m_message.get()));
    for (int index = 0; index < g_mime_header_list_get_count(headers); ++index) {
        GMimeHeader* const header = g_mime_header_list_get_header_at(headers, index);
        const char* const name = g_mime_header_get_name(header);
        if (qstricmp(name, "Received") == 0) // everything below was written by the sender
            return deliveryAddress;
        if (qstricmp(name, "Delivered-To") != 0)
            continue;
        QString address = QString::fromUtf8(g_mime_header_get_value(header)).trimmed();
        if (address.startsWith(u'<') && address.endsWith(u'>'))
            address = address.sliced(1, address.size() - 2);
        // For an alias, this header may contain a name that only the server knows.
        const auto matchesAddress = [&](const MailAddress& recipient) { return recipient.isReferredToBy(address); };
        if (deliveryAddress.isEmpty() && MailAddress::isComplete(address) &&
            std::ranges::any_of(recipients, matchesAddress))
            deliveryAddress = MailAddress::normalized(address).value_or(QString());
    }
    // Without a "Received" header, nothing shows who wrote the "Delivered-To" headers, so a match
    // is discarded.
    return {};
}

QString MailFile::subject() const
{
    return QString::fromUtf8(header("Subject")).simplified();
}

QDateTime MailFile::receivedIn(QByteArrayView trace)
{
    // A line break before a space or tab continues the header. In "by b;\n Mon, 1 Jan
    // 2024\nSubject: x", the first break is skipped and the second ends the value.
    qsizetype end = trace.indexOf('\n');
    while (end >= 0 && end + 1 < trace.size() && (trace[end + 1] == ' ' || trace[end + 1] == '\t'))
        end = trace.indexOf('\n', end + 1);
    const QByteArray value = (end < 0 ? trace : trace.first(end)).toByteArray(); // "from a by b; Mon, 1 Jan 2024 …"
    // The part before the date may contain semicolons as well, so the last one counts.
    const qsizetype semicolon = value.lastIndexOf(';');
    GDateTime* const date = semicolon < 0 ? nullptr : g_mime_utils_header_decode_date(value.data() + semicolon + 1);
    if (!date)
        return {};
    const qint64 seconds = g_date_time_to_unix(date);
    g_date_time_unref(date);
    return QDateTime::fromSecsSinceEpoch(seconds, Qt::UTC);
}

QStringList MailFile::thread() const
{
    QStringList ids;
    // This order puts the email's own id at the end, after those of the emails it refers to.
    for (const char* const name : {"References", "Message-ID"}) {
        GMimeReferences* const references = header(name) ? g_mime_references_parse(nullptr, header(name)) : nullptr;
        if (!references)
            continue;
        for (int index = 0; index < g_mime_references_length(references); ++index)
            ids << QString::fromUtf8(g_mime_references_get_message_id(references, index)).simplified();
        g_mime_references_free(references);
    }
    return ids;
}

bool MailFile::hasId(QByteArrayView messageId) const
{
    QByteArrayView idHeader(header("Message-ID"));
    // The bool serves as a count of 0 or 1: "<a@b>" becomes "a@b>" here and "a@b" below. A missing
    // header is treated as an empty id.
    idHeader = idHeader.sliced(idHeader.startsWith('<'));
    return idHeader.chopped(idHeader.endsWith('>')) == messageId;
}

bool MailFile::isExpunged() const
{
    constexpr uint expunged = 0x8;
    // The value is a hexadecimal set of flags: "0009" contains 8, but "0001" doesn't. A missing or
    // malformed header gives 0, so the email counts as present.
    return QByteArray(header("X-Mozilla-Status")).toUInt(nullptr, 16) & expunged;
}

QString MailFile::text() const
{
    GMimeObject* const body = m_message ? g_mime_message_get_mime_part(m_message.get()) : nullptr;
    const QString plain = textOf(textPart(body, "plain"));
    // A plain part that contains nothing but white space is empty after trimming, so the HTML is
    // used then too.
    return plain.isEmpty() ? textOfHtml(textOf(textPart(body, "html"))) : plain;
}

QByteArray MailFile::invitation() const
{
    // The empty entry admits a calendar part that names no method. It also matches if there's no
    // such part, in which case the text is empty anyway. A "REPLY" isn't listed, so it yields
    // nothing.
    static const QByteArrayList invitationMethods{"", "REQUEST", "PUBLISH", "CANCEL"};
    return invitationMethods.contains(invitationMethod()) ? textOf(calendarPart(m_message.get())).toUtf8()
                                                          : QByteArray();
}

QByteArray MailFile::invitationMethod() const
{
    GMimeTextPart* const part = calendarPart(m_message.get());
    return part ? QByteArray(g_mime_object_get_content_type_parameter(GMIME_OBJECT(part), "method")).toUpper()
                : QByteArray();
}
