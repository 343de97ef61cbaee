#pragma once

#include "platform/MailMessage.h"

#include <gmime/gmime.h>
#include <memory>

/// What reading and building mails share of GMime.
namespace Mime {
struct Release
{
    void operator()(void* object) const { g_object_unref(object); }
    void operator()(char* text) const { g_free(text); }
};

template <typename T> using Owned = std::unique_ptr<T, Release>;

/// In bytes. GMime reads groups within groups by recursion, until the stack ends, and a long list takes it minutes.
constexpr qsizetype longestList = 32 << 10;

/// Must come before any other call of GMime. Only the first call does something.
void initialize();

/// The mailboxes of the list, those in groups included.
QList<MailAddress> addressesOf(InternetAddressList* list);

/// A mail as it goes out, but without sender and date. The domain makes its id unique in the world.
QByteArray bytesOf(const OutgoingMail& mail, const QString& domain);
} // namespace Mime
