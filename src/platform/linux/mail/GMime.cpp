/*
 * Translates between GMime's objects and the program's own types for emails. A list of addresses
 * gets uniform separators and is checked for its size before GMime parses it, and any warning
 * rejects the whole list. The result is then flattened into names and addresses. An outgoing email
 * is built up as a GMime message, with its headers first and then its body, and finally written
 * out as bytes. Parsing and building both initialize GMime first.
 */
#include "platform/linux/mail/GMime.h"

#include "base/Error.h"
#include "base/text/Text.h"
#include "platform/Mail.h"

#include <mutex>
#include <vector>

using namespace Qt::StringLiterals;

namespace {
/// Newer versions of GMime have a `setCallback` that also takes a GDestroyNotify.
void noteWarnings(auto setCallback, GMimeParserOptions* options, bool& hasWarned)
{
    // Captures nothing, because only then it converts to a C function pointer. The flag arrives
    // through the user data instead, and must live as long as the options are used.
    constexpr auto note = [](gint64, GMimeParserWarning, const gchar*, gpointer flag) {
        *static_cast<bool*>(flag) = true;
    };
    // The setter's type is a template parameter, so the branch that doesn't fit the installed
    // GMime is discarded and needn't compile.
    if constexpr (std::is_invocable_v<decltype(setCallback), GMimeParserOptions*, GMimeParserWarningFunc, gpointer>)
        setCallback(options, note, &hasWarned);
    else
        setCallback(options, note, &hasWarned, nullptr);
}
/// Many programs separate addresses with semicolons, which are only meant to end a group: "Team: ann@example.com;".
QByteArray separatedByCommas(QByteArray list)
{
    bool isQuoted = false;
    // Set from a colon to the next semicolon, which is kept as the end of the group. In "Team: a;
    // b; c", only the second semicolon becomes a comma.
    bool isGroup = false;
    for (qsizetype index = 0; index < list.size(); ++index) {
        char& character = list[index];
        // Skips the escaped character too, so that an escaped quotation mark doesn't end the
        // quoted name.
        if (character == '\\')
            ++index;
        else if (character == '"')
            isQuoted = !isQuoted;
        else if (!isQuoted && character == ':')
            isGroup = true;
        else if (!isQuoted && character == ';' && !std::exchange(isGroup, false))
            character = ',';
    }
    return list;
}
} // namespace

void Mime::initialize()
{
    static std::once_flag once;
    // Concurrent first calls wait here until one of them has finished the initialization.
    std::call_once(once, g_mime_init);
}

QList<MailAddress> Mime::addressesOf(InternetAddressList* list)
{
    QList<MailAddress> addresses;
    // The last element is the innermost open group, so the mailboxes come out in the order in
    // which they're written.
    std::vector<std::pair<InternetAddressList*, int>> openLists{{list, 0}}; // thousands of groups may be nested
    while (!openLists.empty()) {
        // These references become invalid when openLists changes, so both changes are followed by
        // `continue`. `next` is advanced before a group is opened, so that its list resumes after
        // the group.
        auto& [entries, next] = openLists.back();
        if (!entries || next == internet_address_list_length(entries)) {
            openLists.pop_back();
            continue;
        }
        InternetAddress* const entry = internet_address_list_get_address(entries, next++);
        if (INTERNET_ADDRESS_IS_GROUP(entry)) {
            openLists.emplace_back(internet_address_group_get_members(INTERNET_ADDRESS_GROUP(entry)), 0);
            continue;
        }
        const char* const address = internet_address_mailbox_get_addr(INTERNET_ADDRESS_MAILBOX(entry));
        addresses.append({QString::fromUtf8(internet_address_get_name(entry)).simplified(),
                          QString::fromUtf8(address).simplified()});
    }
    return addresses;
}

QByteArray Mime::bytesOf(const OutgoingMail& mail, const QString& domain)
{
    initialize();
    const Owned<GMimeMessage> message(g_mime_message_new(false));
    for (const auto& [type, list] : {std::pair{GMIME_ADDRESS_TYPE_TO, mail.to}, {GMIME_ADDRESS_TYPE_CC, mail.cc}}) {
        for (const auto& [name, address] : list)
            g_mime_message_add_mailbox(message.get(), type, name.toUtf8().constData(), address.toUtf8().constData());
    }
    // The subject must stay on one line, so line breaks become spaces.
    g_mime_message_set_subject(message.get(), mail.subject.simplified().toUtf8().constData(), "utf-8");

    const Owned<char> id(g_mime_utils_generate_message_id(domain.toUtf8().constData()));
    g_mime_message_set_message_id(message.get(), id.get());

    auto* const object = GMIME_OBJECT(message.get());
    // The ids are expected without angle brackets, and the answered email's id last. For the ids a
    // and b, In-Reply-To becomes "<b>", and References "<a> <b>".
    if (!mail.thread.isEmpty()) {
        const auto setIds = [object](const char* header, const QStringList& ids) {
            g_mime_object_set_header(object, header, u"<%1>"_s.arg(ids.join(u"> <")).toUtf8().constData(), nullptr);
        };
        setIds("In-Reply-To", {mail.thread.last()});
        setIds("References", mail.thread);
    }

    const Owned<GMimeTextPart> body(g_mime_text_part_new_with_subtype("plain"));
    // Don't use g_mime_text_part_set_text, which may convert the text to another character set.
    const QByteArray text = mail.text.toUtf8() + '\n';
    const Owned<GMimeStream> stream(g_mime_stream_mem_new_with_buffer(text.constData(), text.size()));
    const Owned<GMimeDataWrapper> content(
        g_mime_data_wrapper_new_with_stream(stream.get(), GMIME_CONTENT_ENCODING_DEFAULT));
    g_mime_part_set_content(GMIME_PART(body.get()), content.get());
    g_mime_text_part_set_charset(body.get(), "utf-8");
    // Chooses an encoding that turns other characters than ASCII into ASCII. This depends on the
    // text, so the content must be set before.
    g_mime_object_encode(GMIME_OBJECT(body.get()), GMIME_ENCODING_CONSTRAINT_7BIT);
    g_mime_message_set_mime_part(message.get(), GMIME_OBJECT(body.get()));
    // The returned QByteArray copies the string before the temporary owner frees it.
    return Owned<char>(g_mime_object_to_string(object, nullptr)).get();
}

QList<MailAddress> Mail::parseAddresses(const QString& list)
{
    // A blank list means that there are no recipients, which isn't an error.
    if (list.trimmed().isEmpty())
        return {};
    const QByteArray text = separatedByCommas(list.toUtf8());
    if (text.size() > Mime::maxListSize)
        throw Error(qtTrId("mail.notAnAddress").arg(shortened(list.simplified(), 100)));
    Mime::initialize();
    // GMime skips addresses that it can't read, and then somebody wouldn't get the email.
    bool isFaulty = false;
    // Not a GObject, so Owned can't release it.
    GMimeParserOptions* const options = g_mime_parser_options_new();
    noteWarnings(g_mime_parser_options_set_warning_callback, options, isFaulty);
    const Mime::Owned<InternetAddressList> parsed(internet_address_list_parse(options, text.constData()));
    g_mime_parser_options_free(options);
    if (!parsed || isFaulty)
        throw Error(qtTrId("mail.notAnAddress").arg(list.simplified()));
    QList<MailAddress> addresses = Mime::addressesOf(parsed.get());
    for (MailAddress& person : addresses) {
        // An address without "@", such as the name of a local user, stays as it is. For others,
        // normalAddress throws if they can't be normalized.
        if (person.address.contains(u'@'))
            person.address = normalAddress(person.address);
    }
    return addresses;
}

QString Mail::listOf(const QList<MailAddress>& addresses)
{
    QStringList list;
    for (const auto& [name, address] : addresses) {
        // A name like "Doe, Ann" needs quotation marks, or its comma would separate two addresses
        // when the list is parsed again.
        const Mime::Owned<char> quotedName(g_mime_utils_quote_string(name.toUtf8().constData()));
        list << MailAddress{QString::fromUtf8(quotedName.get()), address}.text();
    }
    return list.join(u", ");
}

QString Mail::normalAddress(const QString& address)
{
    if (const std::optional<QString> normal = MailAddress::normalized(address))
        return *normal;
    throw Error(qtTrId("mail.oddAddress").arg(address));
}
