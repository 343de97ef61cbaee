#pragma once

#include "support/PanelFixture.h"
#include "support/ShownExplanation.h"
#include "support/ShownProgress.h"

#include <gmock/gmock.h>
#include <QJsonDocument>

using namespace Qt::StringLiterals;

/// A user who has selected "old words" and asks for something, either with a click or by voice.
class QuickActionFixture : public PanelFixture
{
protected:
    void TearDown() override
    {
        EXPECT_FALSE(shownProgress());
        EXPECT_FALSE(shownAlert());
        if (shownExplanation())
            shownExplanation()->close();
        PanelFixture::TearDown();
    }

    /// Waits for an alert, closes it, and returns its title and its message on separate lines.
    static QString takeAlertText()
    {
        if (!waitUntil(shownAlert))
            return {};
        const QString text = shownText().trimmed();
        press(u"OK"_s);
        return text;
    }

    std::string lastPrompt() const
    {
        return QJsonDocument::fromJson(model.requests().back().body)[u"prompt"_s].toString().toStdString();
    }

    /// Chooses a cloud model without an API key.
    static void useNoModel()
    {
        Settings::shared().aiProvider.set(int(AIProvider::openAI));
        ASSERT_TRUE(waitUntil([] { return !CurrentAIService::shared().isAvailable(); }));
    }

    const Application editor{
        .name = u"Code"_s, .bundleIdentifier = u"com.microsoft.VSCode"_s, .kind = ApplicationKind::editor, .window = 1};
    const Application notes{.name = u"Notes"_s, .bundleIdentifier = u"notes"_s, .window = 2};
};
