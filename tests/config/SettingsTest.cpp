/*
 * Checks how settings are read from a JSON file, saved again and announced, and how API keys pass
 * through a KeychainManager to a scripted store. Many tests create a second Settings object on the
 * same path, which shows what has really reached the disk. Changes are written later by
 * themselves, or immediately by flush(), so a test that reads the file again has to flush or wait
 * first.
 */
#include "config/Settings.h"
#include "base/Files.h"
#include "support/Await.h"
#include "support/FullDisk.h"
#include "support/ScriptedSecretStore.h"

#include <gtest/gtest.h>
#include <QDir>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

struct SettingsTest : testing::Test
{
    QTemporaryDir folder;
    QString path = folder.filePath(u"settings.json"_s);
    ScriptedSecretStore store;
    KeychainManager keychain{store};
};

TEST_F(SettingsTest, UsesDefaultsForInvalidValues)
{
    // A value of the wrong type gives the default: 0 is no boolean, and 2.5 is no whole number, so
    // the clipboard keeps 1000 items. An integer such as 42 is returned as it is, whether or not a
    // provider has that number.
    writeFile(path, R"({"ragPrivacyMode": 0, "judgeEnabled": "true", "clipboardMaxItems": 2.5, "ollamaModel": 7,
                        "aiProvider": 42, "screenContextEnabled": true, "texts": ["a", 1], "list": ["a", "b"],
                        "ratio": 3, "counters": {"Concise|email": 4}})");
    Settings settings(path, keychain);
    EXPECT_TRUE(settings.ragPrivacyMode());
    EXPECT_FALSE(settings.judgeEnabled());
    EXPECT_EQ(settings.clipboardMaxItems(), 1000);
    EXPECT_EQ(settings.ollamaModel(), u"llama3.2"_s);
    EXPECT_EQ(settings.aiProvider(), 42);
    EXPECT_TRUE(settings.screenContextEnabled());
    // One element that isn't a string makes the whole list invalid, so the default is returned
    // rather than just "a".
    EXPECT_EQ(settings.file().value(u"texts"_s, QStringList{u"z"_s}), QStringList{u"z"_s});
    EXPECT_EQ(settings.file().value<QStringList>(u"list"_s), (QStringList{u"a"_s, u"b"_s}));
    EXPECT_EQ(settings.file().value<double>(u"ratio"_s), 3.0);
    EXPECT_EQ(settings.file().value<QJsonObject>(u"counters"_s).value(u"Concise|email").toInt(), 4);
}

TEST_F(SettingsTest, BacksUpDamagedFiles)
{
    // An object that is cut off, an empty file, and valid JSON that isn't an object all count as
    // damaged. Settings must still be saved after each of them.
    for (const QByteArray& damaged : {R"({"aiProvider": 3)", "", "[]"}) {
        writeFile(path, damaged);
        Settings settings(path, keychain);
        EXPECT_EQ(settings.aiProvider(), 1);
        settings.aiProvider.set(5);
        settings.file().flush();
        EXPECT_EQ(Settings(path, keychain).aiProvider(), 5);
    }
    // The pattern needs at least one more character after the name, so it skips the settings file
    // itself. Three damaged files leave three backups, so a later one doesn't overwrite an earlier
    // one.
    EXPECT_EQ(QDir(folder.path()).entryList({u"settings.json?*"_s}).size(), 3);
}

TEST_F(SettingsTest, PreservesSettingsDespiteAFullDisk)
{
    writeFile(path, R"({"aiProvider": 5})");
    Settings settings(path, keychain);
    int told = 0;
    QObject::connect(&settings.file(), &SettingsFile::savingFailed, [&] { ++told; });
    for (const int items : {10, 20}) {
        // The disk is full until the end of each pass, so both flushes fail, but the user is told
        // once.
        const FullDisk disk;
        settings.clipboardMaxItems.set(items);
        settings.file().flush();
    }
    EXPECT_EQ(told, 1);
    EXPECT_EQ(Settings(path, keychain).aiProvider(), 5);
    // Nothing is set again before this flush: the 20 that couldn't be written has to be still
    // waiting.
    settings.file().flush();
    EXPECT_EQ(Settings(path, keychain).clipboardMaxItems(), 20);
}

TEST_F(SettingsTest, RemembersThatTheProviderChoiceWasLost)
{
    EXPECT_FALSE(Settings(path, keychain).isProviderChoiceLost());
    writeFile(path, R"({"aiProvider": 5, "olla)");
    EXPECT_TRUE(Settings(path, keychain).isProviderChoiceLost());

    Settings settings(path, keychain);
    EXPECT_TRUE(settings.isProviderChoiceLost()) << "the last start didn't save anything";
    settings.ragEnabled.set(true);
    settings.file().flush();
    // Without the copy of the damaged file, and with a valid file in its place, the loss must
    // still be known. Just choosing a provider ends it, not saving another setting.
    ASSERT_TRUE(QFile::remove(path + u".damaged"_s));
    EXPECT_TRUE(Settings(path, keychain).isProviderChoiceLost());

    settings.aiProvider.set(int(AIProvider::groq));
    settings.file().flush();
    EXPECT_FALSE(Settings(path, keychain).isProviderChoiceLost());
}

TEST_F(SettingsTest, DetectsUnreadableProviderChoices)
{
    // A file without a provider is no loss, as the user may never have chosen one. A number
    // without a provider, a value of the wrong type, or a garbled name in place of the key is one.
    const std::pair<QByteArray, bool> files[] = {
        {R"({"aiProvider": 5})", false},  {R"({"ollamaModel": "phi"})", false}, {R"({"aiProvider": 99})", true},
        {R"({"aiProvider": "5"})", true}, {R"({"aiProvider": 5.5})", true},     {R"({"aiPrnvider": 5})", true},
    };
    for (const auto& [content, isLost] : files) {
        writeFile(path, content);
        EXPECT_EQ(Settings(path, keychain).isProviderChoiceLost(), isLost) << content.constData();
        // Turns "aiProvider" into "judgeProvider", and the garbled name likewise, so that the same
        // cases apply to the judge.
        writeFile(path, QByteArray(content).replace("aiP", "judgeP"));
        EXPECT_EQ(Settings(path, keychain).isJudgeChoiceLost(), isLost) << content.constData();
    }
}

TEST_F(SettingsTest, SavesChangesAndNotifiesOnce)
{
    Settings settings(path, keychain);
    QStringList heard;
    // Reads the setting inside the handler, which shows that the new value is in place before the
    // signal. The change of the model below must not emit it.
    QObject::connect(&settings, &Settings::ragSettingsChanged,
                     [&] { heard << (settings.ragEnabled() ? u"on"_s : u"off"_s); });
    settings.ragEnabled.set(true);
    settings.ollamaModel.set(u"qwen3"_s);
    EXPECT_EQ(heard, QStringList{u"on"_s});

    // Nothing is flushed here: the file has to appear by itself while events are processed.
    ASSERT_TRUE(waitUntil([this] { return QFile::exists(path); }));
    EXPECT_EQ(Settings(path, keychain).ollamaModel(), u"qwen3"_s);
    // The mask covers the permissions of the group and of others, none of which may be set.
    EXPECT_FALSE(QFile::permissions(path) & QFile::Permissions(0x0077));
}

TEST_F(SettingsTest, RequiresBothSettingsToEnableTheJudge)
{
    Settings settings(path, keychain);
    const std::pair<JudgmentPath, Setting<bool>*> paths[] = {{JudgmentPath::rewrite, &settings.judgePathRewrite},
                                                             {JudgmentPath::chat, &settings.judgePathChat},
                                                             {JudgmentPath::codeGen, &settings.judgePathCodeGen},
                                                             {JudgmentPath::organizer, &settings.judgePathOrganizer},
                                                             {JudgmentPath::screenshot, &settings.judgePathScreenshot}};
    // Each path is enabled alone, first without the judge and then with it. It is disabled again
    // at the end, or the next pass would find two enabled paths.
    for (const auto& [judged, setting] : paths) {
        settings.judgeEnabled.set(false);
        setting->set(true);
        EXPECT_FALSE(settings.judgePathEnabled(judged));
        settings.judgeEnabled.set(true);
        for (const auto& [other, _] : paths)
            EXPECT_EQ(settings.judgePathEnabled(other), other == judged);
        setting->set(false);
    }
}

TEST_F(SettingsTest, IgnoresBlankNames)
{
    Settings settings(path, keychain);
    EXPECT_TRUE(settings.updateCasualName(u" Anna\n"_s));
    EXPECT_FALSE(settings.updateCasualName(u" \n"_s));
    EXPECT_EQ(settings.casualName(), u"Anna"_s);
    EXPECT_EQ(settings.formalName(), QString());
}

TEST_F(SettingsTest, StoresASeparateKeyPerProvider)
{
    Settings settings(path, keychain);
    // An empty account stands for a provider without a key. Saving one for it has to fail and
    // store nothing.
    const std::pair<AIProvider, QString> accounts[] = {{AIProvider::anthropic, u"AnthropicAPIKey"_s},
                                                       {AIProvider::appleIntelligence, {}},
                                                       {AIProvider::gemini, u"GeminiAPIKey"_s},
                                                       {AIProvider::groq, u"GroqAPIKey"_s},
                                                       {AIProvider::mistral, u"MistralAPIKey"_s},
                                                       {AIProvider::ollama, {}},
                                                       {AIProvider::openAI, u"OpenAIAPIKey"_s},
                                                       {AIProvider::perplexity, u"PerplexityAPIKey"_s},
                                                       {AIProvider::quorinRemote, {}}};
    for (const auto& [provider, account] : accounts) {
        store.secrets.clear();
        EXPECT_EQ(await(settings.setApiKey(u"\n sk-1 "_s, provider)), !account.isEmpty());
        EXPECT_EQ(store.secrets.value(account), account.isEmpty() ? QString() : u"sk-1"_s);
        EXPECT_EQ(await(settings.apiKey(provider)).value, store.secrets.value(account));
    }
}

TEST_F(SettingsTest, ReportsOnlyChangedKeys)
{
    Settings settings(path, keychain);
    int announced = 0;
    QObject::connect(&settings, &Settings::apiKeyChanged, [&] { ++announced; });

    store.isLocked = true;
    EXPECT_EQ(await(settings.apiKey(AIProvider::groq)).status, Secret::Status::unavailable);
    EXPECT_FALSE(await(settings.setApiKey(u"sk-1"_s, AIProvider::groq)));
    // Deleting fails as well while the store is locked.
    EXPECT_FALSE(await(settings.setApiKey({}, AIProvider::groq)));
    store.unlock();
    // Deleting a key that doesn't exist succeeds, although KeychainManager::remove() returns false
    // for it. As nothing has changed, it isn't announced.
    EXPECT_TRUE(await(settings.setApiKey({}, AIProvider::groq)));
    EXPECT_EQ(announced, 0);

    EXPECT_TRUE(await(settings.setApiKey(u"sk-1"_s, AIProvider::groq)));
    // A blank key deletes the stored one. Together with the saving before it, that makes two
    // announcements.
    EXPECT_TRUE(await(settings.setApiKey(u" "_s, AIProvider::groq)));
    EXPECT_EQ(await(settings.apiKey(AIProvider::groq)).status, Secret::Status::notFound);
    EXPECT_EQ(announced, 2);
}
