#pragma once

#include "config/AIProvider.h"
#include "config/AppearanceMode.h"
#include "config/JudgmentPath.h"
#include "config/KeychainManager.h"
#include "config/Setting.h"

#include <QMap>
#include <set>

/// SETTING(type, name, default, signal): a value that is stored under its own name, and the signal that is sent after
/// each change, if anything depends on it.
#define SETTING(type, name, ...) Setting<type> name = {this, #name, __VA_ARGS__}

/// The user's choices. Read a value with `ragEnabled()`. Change it with `ragEnabled.set(true)`, which also sends the
/// signal.
class Settings : public QObject
{
    Q_OBJECT

public:
    static Settings& shared();

    Settings(QString path, KeychainManager& keychain);

    /// Also contains values that features store under their own keys.
    SettingsFile& file() { return m_file; }

    // Models. A provider is stored as the number of an `AIProvider`, but the file may contain any number.
    SETTING(int, aiProvider, int(AIProvider::appleIntelligence), &Settings::aiProviderChanged);
    SETTING(QString, ollamaModel, QStringLiteral("llama3.2"));
    SETTING(QString, ollamaBaseURL, QStringLiteral("http://127.0.0.1:11434"));
    /// The address of an Ollama on another computer. Empty if it runs on this one.
    QString otherOllamaHost() const;
    SETTING(bool, usageTrackingEnabled, true);
    SETTING(double, monthlySpendingLimit, 10); ///< in US dollars; when it's reached, the user is told; 0 means never

    // If the user's choice was lost, don't fall back to another model: they may have chosen one on this computer.

    /// Whether the user's choice of a provider can't be read, or was lost with a damaged file, and they haven't made a
    /// new one.
    bool isProviderChoiceLost() const;
    bool isJudgeChoiceLost() const;

    /// Unavailable while the keyring is locked. Not found if the provider doesn't use a key.
    Task<Secret> apiKey(AIProvider provider);
    /// Returns all keys that can be read now. The keyring is only asked again after a change, or if it didn't answer.
    Task<QMap<AIProvider, QString>> apiKeys();
    /// An empty key removes the stored one. Returns true if the key is now stored as given.
    Task<bool> setApiKey(QString key, AIProvider provider);

    // The second model that judges answers
    SETTING(bool, judgeEnabled, false, &Settings::judgeSettingsChanged);
    SETTING(int, judgeProvider, int(AIProvider::anthropic), &Settings::judgeSettingsChanged);
    SETTING(QString, judgeOllamaModel, QStringLiteral("llama3.2"), &Settings::judgeSettingsChanged);
    SETTING(bool, judgePathRewrite, false, &Settings::judgeSettingsChanged);
    SETTING(bool, judgePathChat, false, &Settings::judgeSettingsChanged);
    SETTING(bool, judgePathCodeGen, false, &Settings::judgeSettingsChanged);
    SETTING(bool, judgePathOrganizer, false, &Settings::judgeSettingsChanged);
    SETTING(bool, judgePathScreenshot, false, &Settings::judgeSettingsChanged);

    /// Returns false for all features if judging is turned off.
    bool judgePathEnabled(JudgmentPath path) const;

    // Speech, formatting, and rewriting
    SETTING(QString, holdKey, QStringLiteral("Control_R")); // its X11 name; all shortcuts begin with this key
    SETTING(bool, useEnglishSpeechRecognition, false);
    SETTING(int, formalityLevel, 0);
    SETTING(bool, formalStyle, false);
    SETTING(QString, toneStyle, QStringLiteral("Auto"));
    SETTING(bool, rewriteEnabled, true);
    SETTING(QString, rewriteVisibleActions, QStringLiteral("Professional,Concise,Fix Grammar,Friendly,Assertive"));

    // What the model may know about the user. Applications are stored as identifiers, separated by commas.
    SETTING(QString, casualName, {});
    SETTING(QString, formalName, {});
    SETTING(bool, ragEnabled, false, &Settings::ragSettingsChanged);
    SETTING(bool, ragPrivacyMode, true, &Settings::ragSettingsChanged);
    SETTING(bool, userMemoryEnabled, false, &Settings::userMemorySettingsChanged);
    SETTING(bool, userMemoryPrivacyMode, true, &Settings::userMemorySettingsChanged);
    SETTING(int, userMemoryMaxFacts, 200);
    SETTING(bool, screenContextEnabled, false, &Settings::automationSettingsChanged);
    SETTING(bool, screenContextPrivacyMode, true, &Settings::automationSettingsChanged);
    SETTING(QString, screenContextBlockedApps, {});

    /// These store the name without leading and trailing whitespace. They return false if the result is empty.
    bool updateCasualName(const QString& name);
    bool updateFormalName(const QString& name);

    // Actions and automation
    SETTING(bool, automationEnabled, false, &Settings::automationSettingsChanged);
    SETTING(bool, automationEmailEnabled, false, &Settings::automationSettingsChanged);
    SETTING(bool, automationMessagesEnabled, false, &Settings::automationSettingsChanged);
    SETTING(bool, automationCalendarEnabled, false, &Settings::automationSettingsChanged);
    SETTING(QString, automationDefaultApproval, QStringLiteral("confirm"));
    SETTING(QString, calendarFolder, QStringLiteral("~/.calendars"));
    SETTING(QString, mailFolder, QString()); ///< if empty: $MAILDIR, otherwise ~/Maildir
    SETTING(QString, messagesDatabase, QString());
    SETTING(QString, contactsFolder, QStringLiteral("~/.contacts"));
    SETTING(bool, meetingPrepEnabled, false, &Settings::automationSettingsChanged);
    SETTING(int, meetingPrepMinutesBefore, 10, &Settings::automationSettingsChanged);
    SETTING(bool, screenshotRenamerEnabled, false, &Settings::automationSettingsChanged);
    SETTING(bool, mcpEnabled, false, &Settings::mcpSettingsChanged);

    // Clipboard history
    SETTING(bool, clipboardHistoryEnabled, true, &Settings::clipboardHistorySettingsChanged);
    SETTING(int, clipboardMaxItems, 1000);
    SETTING(QString, clipboardExcludedApps, {});
    SETTING(bool, clipboardStyleLearningEnabled, false);

    // Paired devices
    SETTING(bool, mobileCompanionEnabled, false, &Settings::mobileCompanionSettingsChanged);
    SETTING(int, mobileCompanionPort, 11435, &Settings::mobileCompanionSettingsChanged);
    SETTING(QString, mobileCompanionMode, QStringLiteral("lan"), &Settings::mobileCompanionSettingsChanged);
    SETTING(QString, mobileCompanionP12Password, QStringLiteral("Harbor-LanternGlass77"));

    // Quorin itself
    SETTING(int, appearanceMode, int(AppearanceMode::light));
    SETTING(bool, startAtLogin, true);
    Setting<QString> lastUpdateCheck{this, "Quorin_LastUpdateCheck", {}}; // ISO 8601
    Setting<QString> dismissedUpdateVersion{this, "Quorin_DismissedUpdateVersion", {}};

Q_SIGNALS:
    void aiProviderChanged();
    void apiKeyChanged(AIProvider provider);
    void judgeSettingsChanged();
    void ragSettingsChanged();
    void userMemorySettingsChanged();
    void automationSettingsChanged();
    void mcpSettingsChanged();
    void clipboardHistorySettingsChanged();
    void mobileCompanionSettingsChanged();

private:
    bool isUnreadable(const QString& provider) const;

    SettingsFile m_file;
    KeychainManager& m_keychain;
    std::set<AIProvider> m_providersWithoutKey; ///< the keychain only caches secrets that it has found
    int m_keyChangeCount = 0;
};

#undef SETTING
