/*
 * Checks that a bus call that fails through askBus() leaves no error behind on the calling
 * thread's own session bus connection.
 */
#include "platform/linux/BusCall.h"
#include "support/SessionBus.h"

#include <gtest/gtest.h>
#include <QDBusError>

using namespace Qt::StringLiterals;

TEST(BusCallTest, ThreadsDoNotShareTheErrorsOfTheirCalls)
{
    const SessionBus session;
    EXPECT_FALSE(askBus(u"GetNameOwner"_s, {u"com.example.Nobody"_s}).isValid());
    EXPECT_FALSE(QDBusConnection::sessionBus().lastError().isValid());
}
