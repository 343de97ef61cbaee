/*
 * Checks which providers, servers and secret rules apply for given property lists, whose XML the
 * tests write into a temporary folder. A managed list is preferred, a local one is the fallback,
 * and a settings file names the providers whose keys belong to the organization. The order within
 * a test matters: a file is written first, and manager() then creates a new object from the three
 * sources. If neither list can be read although they exist, the strictest rules are expected, not
 * the unrestricted ones that apply without files.
 */
#include "config/EnterpriseConfigManager.h"
#include "base/Files.h"

#include <gtest/gtest.h>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

struct EnterpriseConfigManagerTest : testing::Test
{
    // Members are initialized in the order of their declaration, so the folder has to come before
    // the paths that are derived from it. It is also destroyed last, and takes the files with it.
    QTemporaryDir folder;
    QString managed = folder.filePath(u"managed.plist"_s);
    QString local = folder.filePath(u"local.plist"_s);
    SettingsFile settings{folder.filePath(u"settings.json"_s)};

    // Adds the XML around the keys, so that a test passes just the content of the dictionary. With
    // empty values it writes a valid list without keys, which differs from having no file.
    static void write(const QString& path, const QByteArray& values)
    {
        writeFile(path, R"(<?xml version="1.0" encoding="UTF-8"?>
            <!DOCTYPE plist PUBLIC "-//Apple//DTD PLIST 1.0//EN" "http://www.apple.com/DTDs/PropertyList-1.0.dtd">
            <plist version="1.0"><dict>)" +
                            values + "</dict></plist>\n");
    }

    EnterpriseConfigManager manager() const { return {managed, local, settings}; }
};

TEST_F(EnterpriseConfigManagerTest, RestrictsProviders)
{
    using enum AIProvider;
    const QList<AIProvider> all = {anthropic, appleIntelligence, gemini,      groq, mistral, ollama,
                                   openAI,    perplexity,        quorinRemote};
    // Names are matched regardless of case. The two local providers stay allowed even if the list
    // is empty, whereas quorinRemote is refused by any list. An enforced provider overrides the
    // allowed ones: with groq allowed and Mistral enforced, groq is refused.
    const std::pair<QByteArray, QList<AIProvider>> cases[] = {
        {"", all},
        {"<key>allowedProviders</key><array><string>OpenAI</string><string>groq</string></array>",
         {appleIntelligence, groq, ollama, openAI}},
        {"<key>allowedProviders</key><array/>", {appleIntelligence, ollama}},
        {"<key>allowedProviders</key><array><string>groq</string></array>"
         "<key>enforcedProvider</key><string>Mistral</string>",
         {appleIntelligence, mistral, ollama}}};
    // This has to come before the first write, because it expects that no state exists without
    // files.
    EXPECT_FALSE(manager().enterpriseState());
    for (const auto& [values, allowed] : cases) {
        write(managed, values);
        const auto rules = manager();
        for (const AIProvider provider : all)
            EXPECT_EQ(rules.isProviderAllowed(provider), allowed.contains(provider))
                << values.toStdString() << int(provider);
    }
}

TEST_F(EnterpriseConfigManagerTest, RestrictsMCPServers)
{
    EXPECT_TRUE(manager().isMCPServerAllowed(u"files"_s));
    // A single string is accepted in place of an array, and "Shell" also blocks "shell".
    const QByteArray blocked = "<key>blockedMCPServers</key><string>Shell</string>";
    // Unlike for providers, an empty array of allowed servers restricts nothing, so "files"
    // remains allowed.
    write(managed, blocked + "<key>allowedMCPServers</key><array/>");
    EXPECT_FALSE(manager().isMCPServerAllowed(u"shell"_s));
    EXPECT_TRUE(manager().isMCPServerAllowed(u"files"_s));
    // "shell" is on both lists here, and blocking wins. "web" is on neither, and is refused
    // because the allowed list isn't empty.
    write(managed, blocked + "<key>allowedMCPServers</key><array><string>Files</string><string>shell</string></array>");
    EXPECT_FALSE(manager().isMCPServerAllowed(u"shell"_s));
    EXPECT_TRUE(manager().isMCPServerAllowed(u"files"_s));
    EXPECT_FALSE(manager().isMCPServerAllowed(u"web"_s));
}

TEST_F(EnterpriseConfigManagerTest, ReadsFlagsPatternsAndPolicies)
{
    // No managed file exists in this test, so the values have to come from the local one.
    write(local, R"(<key>enforceSecretScanning</key><true/><key>cloudAuditLog</key><false/>
        <key>secretPatterns</key><dict><key>Badge</key><string>B-\d{6} &amp; more</string></dict>
        <key>actionPolicies</key><array><dict><key>priority</key><integer>3</integer>
            <key>allowedActions</key><array><string>read</string></array></dict></array>)");
    const EnterpriseConfig config = manager().enterpriseState().value();
    EXPECT_TRUE(config.enforceSecretScanning);
    EXPECT_FALSE(config.cloudAuditLog);
    EXPECT_EQ(config.secretPatterns.value(u"Badge"_s), uR"(B-\d{6} & more)"_s);
    const QJsonObject policy{{u"priority"_s, 3}, {u"allowedActions"_s, QJsonArray{u"read"_s}}};
    EXPECT_EQ(config.actionPolicies, QJsonArray{policy});
}

TEST_F(EnterpriseConfigManagerTest, PrefersManagedSettingsAndFailsSafely)
{
    write(managed, "<key>enforcedProvider</key><string>groq</string>");
    write(local, "<key>enforcedProvider</key><string>openai</string>");
    EXPECT_EQ(manager().enterpriseState()->enforcedProvider, u"groq"_s);

    // Calls writeFile() directly, since write() would close the tags. A managed list that is cut
    // off is skipped in favor of the local one, and stays on the disk.
    writeFile(managed, "<plist><dict><key>enforcedProvider</key>");
    EXPECT_EQ(manager().enterpriseState()->enforcedProvider, u"openai"_s);
    EXPECT_TRUE(QFile::exists(managed));

    // Now both files are unreadable. That must not lift the restrictions: groq and the server are
    // refused, and secrets are scanned for, but ollama still works.
    writeFile(local, "<html/>");
    EXPECT_FALSE(manager().isProviderAllowed(AIProvider::groq));
    EXPECT_TRUE(manager().isProviderAllowed(AIProvider::ollama));
    EXPECT_FALSE(manager().isMCPServerAllowed(u"files"_s));
    EXPECT_TRUE(manager().enterpriseState()->enforceSecretScanning);
    EXPECT_TRUE(QFile::exists(local));
}

TEST_F(EnterpriseConfigManagerTest, LogsIgnoredSettings)
{
    // Qt takes a plain function pointer as its message handler, so the lambda can't capture
    // anything, and the list has to be static.
    static QStringList logged;
    write(managed, R"(<key>allowedProvider</key><array><string>groq</string></array>
        <key>allowedProviders</key><array><string>chatgpt</string><string>Mistral</string></array>
        <key>blockedMCPServers</key><string>shell</string>
        <key>enforceSecretScanning</key><string>true</string>
        <key>cloudAuditLog</key><true/>)");
    qInstallMessageHandler([](QtMsgType, const QMessageLogContext&, const QString& line) { logged << line; });
    manager();
    qInstallMessageHandler(nullptr);
    // The expected lines are for an unknown key, a string where a boolean belongs, and an unknown
    // provider. The valid settings next to them aren't logged. The indexes below need three lines,
    // hence the assertion.
    ASSERT_EQ(logged.size(), 3) << qPrintable(logged.join(u'\n'));
    EXPECT_TRUE(logged[0].contains(u"\"allowedProvider\""));
    EXPECT_TRUE(logged[1].contains(u"\"enforceSecretScanning\""));
    EXPECT_TRUE(logged[2].contains(u"\"chatgpt\""));
}

TEST_F(EnterpriseConfigManagerTest, RecognizesKeysFromTheOrganization)
{
    EXPECT_FALSE(manager().isAPIKeyEnterprise(AIProvider::openAI));
    settings.setValue(u"Quorin_EnterpriseAPIKeys"_s, QStringList{u"openai"_s});
    EXPECT_TRUE(manager().isAPIKeyEnterprise(AIProvider::openAI));
    EXPECT_FALSE(manager().isAPIKeyEnterprise(AIProvider::groq));
}
