#pragma once

#include "platform/MailMessage.h"

#include <gmime/gmime.h>
#include <memory>

/// GMime helpers for reading and creating emails.
namespace Mime {
struct Release
{
    void operator()(void* object) const { g_object_unref(object); }
    void operator()(char* text) const { g_free(text); }
};

template <typename T> using Owned = std::unique_ptr<T, Release>;

/// In bytes. GMime reads nested groups recursively until the stack overflows, and needs minutes for a long list.
constexpr qsizetype maxListSize = 32 << 10;

/// Call this before any other GMime function. Calling it again does nothing.
void initialize();

/// The mailboxes in the list, including those in groups.
QList<MailAddress> addressesOf(InternetAddressList* list);

/// An email that is ready to send, except for the sender and the date. The domain makes its id globally unique.
QByteArray bytesOf(const OutgoingMail& mail, const QString& domain);
} // namespace Mime
