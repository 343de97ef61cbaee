/*
 * Generates conversations, emails and notes from a number alone, so that repeated runs measure the
 * same content. The emails go straight to disk as Maildir files, while the other two are returned
 * to the caller.
 */
#include "SampleData.h"

#include <filesystem>
#include <fstream>

using namespace Qt::StringLiterals;
using Role = ChatMessage::Role;

ChatConversation SampleData::chat(int number)
{
    const QString question = u"Question %1: how is the sea today, and is it warm enough to swim?"_s.arg(number);
    // 60 lines of 14 characters make 840 characters, and the curly quotes keep the text from being
    // plain ASCII.
    const QString answer = u"It is “calm”.\n"_s.repeated(60);
    ChatConversation conversation;
    for (int i = 0; i < 4; ++i) {
        conversation.messages.append({.role = Role::user, .content = question});
        conversation.messages.append({.role = Role::assistant, .content = answer, .modelName = u"llama3.2"_s});
    }
    return conversation;
}

void SampleData::writeEmails(const QString& maildir, int begin, int end)
{
    const std::filesystem::path root = maildir.toStdString();
    // create_directory makes a single level, so the Maildir itself must exist already. Calling
    // this again for a further range is fine.
    std::filesystem::create_directory(root / "cur");
    std::filesystem::create_directory(root / "new");
    std::string signatures; // most of the headers of a real email are from servers
    for (int line = 0; line < 30; ++line)
        signatures += "\tx8Jp2kQvR7mZt5LwYc3NfHs9BdGa4EuTi6WoXe1KqVn0PrMjZySbFgDhClAkOpUi\n";
    for (int index = begin; index < end; ++index) {
        // mbsync delivers more than a hundred emails per second.
        const std::string name = std::to_string(1'710'000'000 + index / 100) + ".789_" + std::to_string(index);
        // In a Maildir, the "S" after ":2," marks the email as seen.
        std::ofstream mail(root / "cur" / (name + ".host,U=1:2,S"));
        mail << "Received: from a by b; Mon, 1 Jan 2024 12:00:00 +0000\nARC-Seal: i=1; a=rsa-sha256; b=\n"
             << signatures << "From: Sender <s" << index
             << "@example.com>\nTo: me@example.com\nSubject: =?UTF-8?B?R3LDvMOfZQ==?=\nMessage-ID: <" << index
             << "@example.com>\nContent-Type: text/plain; charset=utf-8\n\n";
        for (int line = 0; line < 40; ++line)
            mail << "A line of a mail of ordinary length, with nothing special in it.\n";
    }
}

QByteArray SampleData::note(int number)
{
    QByteArray text;
    for (int line = 0; line < 60; ++line)
        text += "Line " + QByteArray::number(line) + " of note " + QByteArray::number(number) +
                " says what was bought, and what it cost.\n";
    return text;
}
