#include "actions/messages/MessagesActionProvider.h"

#include "actions/messages/KeyedArchive.h"
#include "actions/messages/MessageText.h"
#include "actions/Outcome.h"
#include "base/Files.h"
#include "storage/SqliteDatabase.h"

#include <gmock/gmock.h>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;
using namespace testing;

namespace {
QByteArray archived(const QByteArray& lengthAndText)
{
    return "\x04\x0bstreamtyped\x84\x12NSAttributedString\x84\x08NSString\x01\x94\x84\x01+" + lengthAndText +
           "\x86\x84";
}

// Written by Python's plistlib. In the second one, the first key has an empty string, and the last key a mutable one.
const QByteArray keyed = QByteArray::fromBase64(
    "YnBsaXN0MDDTAQIDBAULWSRhcmNoaXZlclgkb2JqZWN0c1QkdG9wXxAPTlNLZXllZEFyY2hpdmVyowYHClUkbnVsbNEICVhOU1N0"
    "cmluZ4ACUzErMdEMDVRyb290gAEIDxkiJzk9Q0ZPUVVYXQAAAAAAAAEBAAAAAAAAAA4AAAAAAAAAAAAAAAAAAABf");
const QByteArray keyedTwice = QByteArray::fromBase64(
    "YnBsaXN0MDDTAQIDBAUQWSRhcmNoaXZlclgkb2JqZWN0c1QkdG9wXxAPTlNLZXllZEFyY2hpdmVypQYHCgsNVSRudWxs0QgJWE5T"
    "U3RyaW5ngAJRINEIDIAE0Q4PWU5TLnN0cmluZ28QEgBHAHIA/ADfAGUAIABhAHUAcwAgAEsA9gBsAG4AINg93EsACtIREhMUW05T"
    "Lm9iamVjdC4wXxASTlNBdHRyaWJ1dGVkU3RyaW5ngAOAAQgPGSInOT9FSFFTVVhaXWeOk5+0tgAAAAAAAAEBAAAAAAAAABUAAAAA"
    "AAAAAAAAAAAAAAC4");

struct MessagesActionProviderTest : Test
{
    const QTemporaryDir folder;
    const QString path = folder.filePath(u"chat.db"_s);
    MessagesActionProvider provider{path, folder.path()};

    std::string read(const ActionParameters& parameters = {})
    {
        static const QRegularExpression date(uR"( · \w+ \d+, \d+:\d\d [AP]M)"_s);
        NumberedLists lists;
        const QString text = QString::fromStdString(outcomeOf(provider, ActionType::read, parameters, lists));
        return QString(text).replace(date, u" · date"_s).toStdString();
    }
};
} // namespace

TEST_F(MessagesActionProviderTest, ReadsChatsFromALockedDatabase)
{
    SqliteDatabase database(path);
    const QString script = uR"(
        CREATE TABLE chat (chat_identifier, display_name);
        CREATE TABLE handle (id);
        CREATE TABLE chat_message_join (chat_id, message_id);
        CREATE TABLE message (text, attributedBody, date, is_from_me, handle_id, cache_has_attachments, associated_message_type);
        INSERT INTO chat VALUES ('+4930123', '+49 30'), ('chat1', 'O''Brien family'), ('Bo@X.org', NULL), ('+15', '');
        INSERT INTO handle VALUES ('+4930123');
        INSERT INTO chat_message_join VALUES (1, 1), (1, 2), (2, 3), (3, 4), (4, 5);
        INSERT INTO message VALUES (NULL, NULL, 1, 0, 1, 0, 0), ('One' || char(10, 32, 10) || 'two', NULL, 9, 1, 0, 0, 0),
            ('Hello', NULL, 8, 0, 0, 0, 0), (NULL, NULL, 7, 1, 0, 0, 2000), ('', NULL, 6, 0, 0, 1, 0))"_s;
    for (const QString& statement : script.split(u';'))
        database.execute(statement);
    database.execute(u"UPDATE message SET attributedBody = ? WHERE ROWID = 1"_s, {archived("\x07Grüße")});
    database.execute(u"BEGIN IMMEDIATE"_s);
    database.execute(u"DELETE FROM message"_s);
    writeFile(folder.filePath(u"book/all.vcf"_s),
              "BEGIN:VCARD\r\nN:Müller;Jür\r\n gen;;;\r\nitem1.TEL;TYPE=cell:+49 (30) 1-23\r\nEND:VCARD\r\n"
              "BEGIN:VCARD\r\nNICKNAME:Bo\r\nEMAIL:bo@x.ORG\r\nEND:VCARD\r\nBEGIN:VCARD\r\nN:Cut;;\r\nTEL:+15");

    EXPECT_EQ(read(), "**1. Jürgen Müller** · date\nYou: One\ntwo\n\n**2. O'Brien family** · date\nHello\n\n"
                      "**3. Bo** · date\nYou: Reacted to a message\n\n**4. +15** · date\nSent an attachment");
    EXPECT_EQ(read({{u"chatId"_s, u"4930"_s}}), "**+4930123:** Grüße · date\n\n**Me:** One\n \ntwo · date");
    const ActionRequest chat{.actionType = ActionType::read, .parameters = {{u"chatId"_s, u"4930"_s}}};
    EXPECT_FALSE(await(provider.execute(chat, {}, {})).forModel().contains(u"Grüße"));
    EXPECT_EQ(read({{u"recipient"_s, u"O'Brien"_s}}), "**Unknown:** Hello · date");
    EXPECT_EQ(read({{u"recipient"_s, u"' OR 1 --"_s}}), "failed: No messages found.");
    EXPECT_EQ(read({{u"limit"_s, u"0"_s}}), "failed: No messages found.");
}

TEST_F(MessagesActionProviderTest, ReadsContactsExportedByPhones)
{
    writeFile(folder.filePath(u"phone.vcf"_s),
              "BEGIN:VCARD\r\nVERSION:2.1\r\nN;CHARSET=UTF-8;ENCODING=QUOTED-PRINTABLE:M=C3=\r\n=BCller;Zo=C3=AB;;;\r\n"
              "PHOTO;ENCODING=BASE64:AA==\r\nTEL;CELL:+15\r\nEND:VCARD\r\n");
    EXPECT_EQ(ContactNames(Contacts::inFolder(folder.path())).bestName({}, u"+15"_s).toStdString(), "Zoë Müller");
}

TEST_F(MessagesActionProviderTest, LeavesUnreadableDatabasesUntouched)
{
    EXPECT_THAT(read(), HasSubstr("messagesDatabase"));
    EXPECT_FALSE(QFile::exists(path));
    for (const QByteArray& content : {QByteArray(), QByteArray(2000, 'x')}) {
        writeFile(path, content);
        EXPECT_THAT(read(), StartsWith("failed: Database query failed."));
        EXPECT_EQ(readFile(path), content);
    }
}

TEST_F(MessagesActionProviderTest, RejectsSendingBeforeRequestingApproval)
{
    for (const ActionType action : {ActionType::send, ActionType::reply, ActionType::react})
        EXPECT_THAT([&] { await(provider.resolve({.actionType = action}, {})); },
                    ThrowsMessage<Error>(HasSubstr("on this system")));
}

TEST_F(MessagesActionProviderTest, DecodesArchivedMessages)
{
    const std::pair<QByteArray, std::optional<QString>> cases[] = {
        {keyed, u"1+1"_s},
        {keyedTwice, u"Grüße aus Köln 👋"_s},
        {archived("\x02Ok"), u"Ok"_s},
        {archived("\x81\x2c\x01" + QByteArray(300, 'a')), QString(300, u'a')},
        {archived(QByteArray("\x82\x01\x00\x01\x00", 5) + QByteArray(65537, 'b')), QString(65537, u'b')},
        {archived("\x03\uFFFC"), {}},
        {archived("\x82\xff\xff\xff\xffthe longest readable run of all"), u"the longest readable run of all"_s},
        {"\x01hi\x02", {}},
    };
    for (const auto& [archive, text] : cases)
        EXPECT_EQ(MessageText::decodeAttributedBody(archive), text) << archive.right(20).toHex().toStdString();
}

TEST_F(MessagesActionProviderTest, NeverReadsPastAnArchivesEnd)
{
    for (qsizetype at = 0; at < keyedTwice.size(); ++at) {
        // A vector has the exact size, so the sanitizer notices reads beyond its end.
        std::vector<char> damaged(keyedTwice.begin(), keyedTwice.end());
        for (int byte = 0; byte < 256; ++byte) {
            damaged[at] = char(byte);
            EXPECT_LT(KeyedArchive::attributedText(damaged).value_or(QString()).size(), keyedTwice.size());
        }
        EXPECT_EQ(KeyedArchive::attributedText(std::vector(keyedTwice.begin(), keyedTwice.begin() + at)), std::nullopt);
    }
}

TEST_F(MessagesActionProviderTest, ShowsRelativeDates)
{
    const QDateTime now({2025, 1, 15}, {12, 0});
    const std::pair<QString, QString> cases[] = {
        {u"2025-01-15 00:05:00"_s, u"Today 12:05 AM"_s},
        {u"2025-01-14 23:00:00"_s, u"Yesterday 11:00 PM"_s},
        {u"2025-01-09 09:00:00"_s, u"Thursday 9:00 AM"_s},
        {u"2025-01-08 09:00:00"_s, u"Jan 8, 9:00 AM"_s},
        {u"soon"_s, u"soon"_s},
    };
    for (const auto& [stored, shown] : cases)
        EXPECT_EQ(MessageText::formatRelativeDate(stored, now).toStdString(), shown.toStdString());
}
