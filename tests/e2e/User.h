#pragma once

#include "e2e/Program.h"
#include "e2e/ScreenReader.h"

#include <gtest/gtest.h>

/// Uses the program's windows with the real pointer, and finds controls by their text or accessible name. Each function
/// waits for its control. If it doesn't appear, the failure lists the names of those that are there.
///
///     Program quorin;
///     User user(quorin);
///     quorin.start();
///     ASSERT_TRUE(user.openSettings(u"AI Provider"_s));
///     ASSERT_TRUE(user.choose(u"AI Provider"_s, u"OpenAI (ChatGPT)"_s));
///     ASSERT_TRUE(user.click(u"Set…"_s));
///     EXPECT_TRUE(user.sees(u"API Key for OpenAI"_s));
class User
{
public:
    /// Call this before the program starts. It creates a session bus for it, on which there are no desktop services.
    explicit User(Program& program);

    /// Opens the settings without a tray, and selects the section with this title.
    testing::AssertionResult openSettings(const QString& section);
    /// Scrolls to an enabled button, switch, field, or row, and clicks it. If several have this name, it's the last
    /// one. With a role, only controls with that role count.
    testing::AssertionResult click(const QString& name, Qt::MouseButton button = Qt::LeftButton,
                                   const QString& role = {});
    /// Opens the combo box after this label and clicks one of its entries.
    testing::AssertionResult choose(const QString& label, const QString& entry);
    /// Waits until a label, a text view, or the name of anything else in the windows contains this text.
    testing::AssertionResult sees(const QString& text);
    /// Waits for these labels, and returns the texts that follow them.
    QStringList valuesOf(const QStringList& labels);

private:
    testing::AssertionResult missing(const QString& name);

    Program& m_program;
    ScreenReader m_reader;
};
