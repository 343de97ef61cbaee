#include "ai/secrets/SecretScanner.h"

#include <gtest/gtest.h>
#include <QJsonDocument>
#include <QJsonObject>

using namespace Qt::StringLiterals;

namespace {

/// Letters and digits like those in real keys.
QString key(int length)
{
    return u"7Qm4ZrT9xWb2KdV8nLs5"_s.repeated(10).left(length);
}

QList<DetectedSecret> scan(const QString& text)
{
    static const SecretScanner scanner(wellKnownSecrets());
    return scanner.scan(text);
}

QStringList found(const QString& text)
{
    QStringList found;
    for (const DetectedSecret& secret : scan(text))
        found << secret.type + u": "_s + secret.masked;
    return found;
}

} // namespace

// The examples are put together at run time, so that scanners don't find secrets in this file.
TEST(SecretScannerTest, FindsKeysByTheirPrefixes)
{
    const QString hex = u"0123456789abcdef"_s.repeated(4);
    const std::pair<QString, QString> cases[] = {
        {u"Anthropic API key"_s, u"sk-ant-"_s + u"api03-"_s + key(90)},
        {u"Google API key"_s, u"AIza"_s + key(35)},
        {u"Groq API key"_s, u"gsk_"_s + key(52)},
        {u"OpenAI API key"_s, u"sk-"_s + key(48)},
        {u"OpenAI API key"_s, u"sk-"_s + u"proj-"_s + key(30) + u"-_"_s + key(30)},
        {u"Perplexity API key"_s, u"pplx-"_s + key(48)},
        {u"GitHub token"_s, u"ghp_"_s + key(36)},
        {u"GitLab token"_s, u"glpat-"_s + key(20)},
        {u"AWS access key"_s, u"AKIA"_s + key(16).toUpper()},
        {u"Slack token"_s, u"xoxb-"_s + u"123456789012-"_s + key(24)},
        {u"Stripe key"_s, u"sk_live_"_s + key(24)},
        {u"SendGrid API key"_s, u"SG."_s + u"abcdefghijklmnopqrstuv."_s + key(43)},
        {u"Telegram bot token"_s, u"123456789:"_s + u"AA"_s + key(33)},
        {u"DigitalOcean token"_s, u"dop_v1_"_s + hex},
        {u"JSON Web Token"_s, u"eyJ"_s + key(17) + u".eyJ"_s + key(40) + u'.' + key(43)},
    };
    for (const auto& [type, secret] : cases) {
        for (const char* text :
             {"%1", "TOKEN_%1 and more", "slackToken = \"%1\"", "Authorization: Bearer %1", R"({"log": "one\n%1\n"})"})
            EXPECT_EQ(scan(QString::fromLatin1(text).arg(secret)), QList{DetectedSecret::of(type, secret)})
                << text << secret.toStdString();
    }
}

TEST(SecretScannerTest, FindsPasswordsBesideTheirNames)
{
    const QString word = u"trouba"_s + u"dor"_s;
    const QString withDigit = u"tr0ub"_s + u"4dor$9"_s;
    const QString anyWord[] = {
        u"password = \"%1\""_s,
        u"'password' => '%1',"_s,
        uR"({"password": "%1"})"_s,
        u"define( 'DB_PASSWORD', '%1' );"_s,
        u"<password>%1</password>"_s,
        u"<Key>Password</Key><Value Protected=\"True\">%1</Value>"_s,
        u"DB_HOST=db\nDB_PASSWORD=%1\n"_s,
        u"docker run -e POSTGRES_PASSWORD=%1 postgres"_s,
        u"Hi Ben,\n> Password: %1\nThanks"_s,
        u"user = anna\npassword = %1\n"_s,
        u"> Benutzername: anna\n> Kennwort: %1\n> Grüße"_s,
        u"spring:\n  username: shop\n  password: %1\n"_s,
        u"mysqldump shop -u root -p%1"_s,
        u"sshpass -p '%1' ssh host"_s,
        u"curl -u anna:%1 https://shop.test"_s,
        u"CREATE USER anna IDENTIFIED BY '%1'"_s,
        u"postgresql://app:%1@db.test:5432/shop"_s,
        u"name,url,username,password,note\nBank,https://bank.test/login,anna,%1,\n"_s,
        u"\"url\",\"username\",\"password\"\n\"https://bank.test\",\"anna\",\"%1\"\n"_s,
    };
    const QString wordWithDigit[] = {
        u"Password: %1"_s,
        u"Passwort:%1, bitte nicht weitergeben"_s,
        u"**Mot de passe :** `%1`"_s,
        u"Contrasen\u0303a: %1"_s,
        u"ПАРОЛЬ: %1"_s,
        u"密码：%1，"_s,
        u"Password for the wifi: %1"_s,
        u"Das Passwort für die Gäste ist %1."_s,
        u"le mot de passe du Wi-Fi est « %1 »"_s,
        u"Log in with the password %1."_s,
        u"I've changed the password to %1."_s,
        u"password=%1"_s,
        u"db.pass = %1\n"_s,
        u"jdbc:mysql://db.test/shop?password=%1"_s,
    };
    const auto expectIn = [](const QString& text, const QString& password) {
        const QList expected{DetectedSecret::of(u"Password"_s, password)};
        EXPECT_EQ(scan(text.arg(password)), expected) << text.toStdString();
        // Emails are part of a prompt as JSON.
        const QByteArray json = QJsonDocument(QJsonObject{{u"text"_s, text.arg(password)}}).toJson();
        EXPECT_EQ(scan(QString::fromUtf8(json)), expected) << json.toStdString();
    };
    for (const QString& text : anyWord)
        expectIn(text, word);
    for (const QString& text : wordWithDigit)
        expectIn(text, withDigit);
    expectIn(u"The Wi-Fi password for the guests is %1, and it changes on Monday."_s,
             u"Sunflower 47"_s + u"11"_s); // as dictated
}

TEST(SecretScannerTest, FindsNamedAndPrivateKeys)
{
    const std::pair<QString, QString> cases[] = {
        {u"MISTRAL_API_KEY=%1"_s, key(32)},
        {uR"("clientSecret": "%1")"_s, key(40)},
        {u"Your API key is %1"_s, key(32)},
        {u"secret_key_base: %1"_s, key(64)},
        {u"Authorization: Basic %1"_s, u"dXNlcjpwYXNzd29yZA=="_s},
    };
    for (const auto& [text, secret] : cases)
        EXPECT_EQ(scan(text.arg(secret)), QList{DetectedSecret::of(u"API key"_s, secret)}) << text.toStdString();

    // All keys of the same kind begin with the same characters, so the whole key must count.
    for (const QString& begin :
         {u"-----BEGIN OPENSSH PRIVATE"_s + u" KEY-----\n"_s,
          u"-----BEGIN PGP PRIVATE"_s + u" KEY BLOCK-----\r\n\r\n"_s,
          u"-----BEGIN RSA PRIVATE"_s + u" KEY-----\nProc-Type: 4,ENCRYPTED\nDEK-Info: AES-128-CBC,0123\n\n"_s}) {
        const QList<DetectedSecret> one = scan(begin + key(64) + u'\n' + key(64) + u"\n-----END"_s);
        ASSERT_EQ(one.size(), 1) << begin.toStdString();
        EXPECT_EQ(one.first().type, u"Private key"_s);
        EXPECT_NE(one, scan(begin + key(64) + u'\n' + key(60) + u"\n-----END"_s));
    }
}

TEST(SecretScannerTest, IgnoresOrdinaryText)
{
    const QString cases[] = {
        u"The secret: ask for the token, then press the key. My password is nobody's business."_s,
        u"commit 5f3c1a9be0d24c7788f1d2e3a4b5c6d7e8f90123, id 123e4567-e89b-12d3-a456-426614174000"_s,
        u"sha256-"_s + key(43) + u"= data:image/png;base64,"_s + key(200),
        u"const apiKey = process.env.OPENAI_API_KEY; auth_token = create_token_for_user2(name)"_s,
        u"if (text.contains(\"-----BEGIN PRIVATE"_s + u" KEY-----\"))\n    return Kind::certificate;"_s,
        u"class=\"sk-folding-cube sk-cube-with-a-long-name\" https://example.com:8080/@user"_s,
        u"postgres://${USER}:${PASSWORD}@db postgres://<user>:<password>@db mysql://root:%s@db"_s,
        u"OPENAI_API_KEY=sk-"_s + u'x' +
            u"xxxxxxxxxxxxxxxxxxxxxxxxxxxxx DATABASE_URL=postgres://app:password@localhost/app"_s,
        u"curl -H 'Authorization: Bearer YOUR_ACCESS_TOKEN_GOES_HERE'"_s,
        u"a task-"_s + key(48),
        u"password: \"ENC[AES256_GCM,data:p673w7]\"\nPassword: ChangeThisPassword\n"_s,
        uR"(DB_PASSWORD=${DB_PASSWORD} DB_PASSWORD=<yours> DB_PASSWORD=your_password DB_PASSWORD="change-me")"_s,
        u"DB_PASSWORD=\nDB_HOST=localhost DB_PASSWORD=******** REQUIRE_PASSWORD=false MYSQL_PWD=$1"_s,
        uR"(PASSWORD=os.environ["PW"]; login(PASSWORD=settings.DB_PASSWORD, password=password2))"_s,
        uR"({"password": "Password", "confirmPassword": "At least 8 characters"} PASSWORD: string; password = sha256(x))"_s,
        u"Passwort: mindestens 8 Zeichen. Mot de passe : 12 caractères. Пароль: не менее 8 символов. 密码：请输入8-16位字符"_s,
        u"The password is Base64 encoded, sha256-hashed and 12-digit."_s,
        u"KeePass2 is the password manager that we use. I forgot my password for Office365 again."_s,
        u"https://us02web.zoom.us/j/845?pwd=Q2x1Yk1lZXRpbmcyMDI0 or zoom.us/j/845?from=a&pwd=Q2x1Yk1lZXRpbmcy"_s,
        u"Microsoft Teams meeting\nMeeting ID: 345 678 901 23\nPasscode: aB3dE9"_s,
        u"https://news.example/unsubscribe?token=8f3a2b9c1d7e4f60a1b2 E-mail: anna@lee.example / +49-221-471120"_s,
        u"API request c9a646d3-9c61-4cb7-bfcd-ee2522c8f633 failed"_s,
        u"My password is in 1Password, and now 12-digit"_s,
        u"ALTER USER anna IDENTIFIED BY 'new_password'; define('DB_PASSWORD', 'password_here');"_s,
        u"define('AUTH_KEY', 'put your unique phrase here'); key-mgmt=wpa-psk\nWPA-PSK, WPA2"_s,
        u"Password reset request: INC0012345. Password hashing: bcrypt12"_s,
        u"<td>Password</td><td>Windows11</td> <h2>Password</h2>\n<p>Windows11 asks"_s,
        u"Reset your password: www.example.com/reset/3f9a21c8 or https://example.com/reset/3f9a21c8 Password expires on: 14.03.2024 Passwort: 2024-03-12"_s,
        u"Password reset hotline: 0800-1234567. Passwort vergessen? Ruf an: +4922147110."_s,
        u"The most common password is 123456. In una parola: 10.000 euro. In una parola: 10000 euro"_s,
        u"'password' => 'required|string|min:8', define('DB_PASSWORD', getenv('DB_PASSWORD2'));"_s,
        u"PublicKey = "_s + key(43) + u"= certificate-authority-data: LS0tLS1CRUdJTiBDRVJUSUZJQ0FURS"_s + key(40),
        u"API call 12345, secret 2 of 3. Token ID\n"_s + u"0123456789abcdef"_s.repeated(2),
        u"Password: out-of-date. The password is one-time-only."_s,
        u"Ski pass: A1234567. The user can pass: level12a. SECRET_KEY=${SECRET_KEY_FROM_THE_VAULT_2024}"_s,
        u"SECRET_KEY = env('SECRET_KEY2'); CACHE_KEY=users-list-v2-2024-with-all-groups --password-file pw2024.txt"_s,
        u"Password managers\nKeePass2\n\nPassword\n1Password\n\nPassword\n8 characters\n\nPasswort vergessen?\nFrage2024"_s,
        u"nmcli dev wifi connect Home password $WIFI_PASSWORD; docker login -u anna --password-stdin"_s,
        u"Could you put the photos in a zip and send them to Jean-Pierre?"_s,
        u"Cookie: lang=de; theme=dark. Recovery phrase: write down all twelve words, then keep them in a safe place."_s,
        u"server.login(\"user\", \"password\"); passwordValue = field2.text; Password value: text"_s,
        u"Recovery codes\nEach code works once. Keep them in a safe place, or print them.\nSetup key: ask Anna"_s,
        u"New password;12,00 €\npasswd\t1:4.13+dfsg1\nA password is AES-256 encrypted, then argon2id hashed."_s,
    };
    for (const QString& text : cases)
        EXPECT_EQ(found(text), QStringList()) << text.toStdString();
}

TEST(SecretScannerTest, MasksTheMiddleOfSecrets)
{
    const QString token = u"ghp_"_s + key(36);
    EXPECT_EQ(found(token), QStringList{u"GitHub token: ghp_••••"_s + token.right(4)});
    EXPECT_EQ(found(u"PASSWORD="_s + u"Xy7abcD9"_s), QStringList{u"Password: Xy••••9"_s});
}

TEST(SecretScannerTest, SurvivesBadPatternsAndHostileText)
{
    const SecretScanner scanner({{u"unfinished"_s, u"((key)"_s},
                                 {u"everything"_s, u"(x*)"_s},
                                 {u"between words"_s, uR"((\b))"_s},
                                 {u"nested"_s, u"((?:(?:a+)+)+!)"_s},
                                 {u"to the end"_s, u"(a(?:.*!)?)"_s}});
    const QList<DetectedSecret> found = scanner.scan(u"a"_s.repeated(1'000'000));
    EXPECT_EQ(found.size(), 100);
    for (const DetectedSecret& secret : found)
        EXPECT_EQ(secret.type, u"to the end"_s);

    for (const QString& text :
         {u"https://a:"_s, u"api_key=a"_s, u"eyJaaaaaaaaa."_s, u"user=a;"_s, u"PASSWORD=aaaaaa("_s, u"password "_s})
        EXPECT_EQ(scan(text.repeated(100'000)), QList<DetectedSecret>()) << text.toStdString();
}
