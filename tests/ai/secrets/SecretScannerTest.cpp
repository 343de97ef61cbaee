#include "ai/secrets/SecretScanner.h"
#include "ai/secrets/SecretSearch.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

/// Letters and digits like those in real keys.
QString key(int length)
{
    return u"7Qm4ZrT9xWb2KdV8nLs5"_s.repeated(10).left(length);
}

QStringList types(const QString& text)
{
    QStringList types;
    for (const DetectedSecret& secret : SecretScanner::shared().scan(text))
        types.append(secret.type);
    return types;
}

} // namespace

// The examples are put together at run time, so that scanners don't find secrets in this file.
TEST(SecretScannerTest, FindsSecretsInText)
{
    const QString hex = u"0123456789abcdef"_s.repeated(4);
    const std::pair<QString, QString> cases[] = {
        {u"Anthropic API key"_s, u"sk-ant-"_s + u"api03-"_s + key(90)},
        {u"Google API key"_s, u"AIza"_s + key(35)},
        {u"Google API key"_s, u"AQ."_s + key(50)},
        {u"Groq API key"_s, u"gsk_"_s + key(52)},
        {u"OpenAI API key"_s, u"sk-"_s + key(48)},
        {u"OpenAI API key"_s, u"sk-"_s + u"proj-"_s + key(30) + u"-_"_s + key(30)},
        {u"Perplexity API key"_s, u"pplx-"_s + key(48)},
        {u"GitHub token"_s, u"ghp_"_s + key(36)},
        {u"GitHub token"_s, u"github_pat_"_s + key(22) + u'_' + key(59)},
        {u"GitLab token"_s, u"glpat-"_s + key(20)},
        {u"AWS access key"_s, u"AKIA"_s + key(16).toUpper()},
        {u"API key"_s, u"aws_secret_access_key = "_s + key(20) + u"/+"_s + key(18)},
        {u"Azure storage key"_s, u"AccountName=files;AccountKey="_s + key(86) + u"=="_s},
        {u"Slack token"_s, u"xoxb-"_s + u"123456789012-"_s + key(24)},
        {u"Stripe key"_s, u"sk_live_"_s + key(24)},
        {u"Telegram bot token"_s, u"123456789:"_s + u"AA"_s + key(33)},
        {u"JSON Web Token"_s, u"eyJ"_s + key(17) + u".eyJ"_s + key(40) + u'.' + key(43)},
        {u"Bearer token"_s, u"Authorization: Bearer "_s + key(32)},
        {u"API key"_s, u"MISTRAL_API_KEY="_s + key(32)},
        {u"API key"_s, uR"("clientSecret": ")"_s + key(40)},
        {u"Private key"_s, u"-----BEGIN RSA PRIVATE"_s + u" KEY-----\n"_s + key(64)},
        {u"Private key"_s, u"-----BEGIN PRIVATE"_s + uR"( KEY-----\n)"_s + key(64)},
        {u"Private key"_s, u"-----BEGIN PGP PRIVATE"_s + u" KEY BLOCK-----\r\n\r\n"_s + key(64)},
        {u"Connection string with a password"_s, u"postgresql://app:"_s + u"tr0ub4dor@db.example.com:5432/shop"_s},
        {u"Connection string with a password"_s, u"redis://:"_s + u"tr0ub4dor@cache"_s},
        {u"Connection string with a password"_s, u"rtsp://admin:"_s + u"tr0ub4dor@192.168.1.20/stream"_s},
        {u"Password"_s, u"Server=db;User Id=sa;"_s + u"Password=tr0ub4dor;"_s},
        {u"Twilio API key"_s, u"SK"_s + hex.left(32)},
        {u"DigitalOcean token"_s, u"dop_v1_"_s + hex},
        {u"GitHub token"_s, uR"({"log": "first line\n)"_s + u"ghp_"_s + key(36)},
        {u"GitHub token"_s, u"TOKEN_"_s + u"ghp_"_s + key(36)},
        {u"GitHub token"_s, u"?q=token%20"_s + u"ghp_"_s + key(36)},
        {u"API key"_s, uR"(api_key = ")"_s + u"c9a646d3-9c61-4cb7-bfcd-ee2522c8f633\""_s},
        {u"API key"_s, uR"("{\"apiKey\": \")"_s + key(32)},
        {u"Password"_s, u"DB_PASSWORD="_s + u"correcthorse"_s},
        {u"Password"_s, u"export SMTP_PASS='"_s + u"p@ss$w0rd!'"_s},
        {u"Password"_s, u"POSTGRES_PASSWORD: "_s + u"tr0ub4dor"_s},
        {u"Password"_s, uR"({"password": ")"_s + u"hunter2\"}"_s},
        {u"Password"_s, u"password="_s + u"s3cretpw99"_s},
        {u"Password"_s, u"the password: "_s + u"correct7horse"_s},
        {u"Password"_s, u"Passwort: "_s + u"tr0ub4dor"_s},
        {u"Password"_s, u"**Mot de passe\u00A0:** "_s + u"tr0ub4dor"_s},
        {u"Password"_s, u"Contrasen\u0303a: "_s + u"tr0ub4dor"_s},
        {u"Password"_s, u"ПАРОЛЬ: "_s + u"tr0ub4dor"_s},
        {u"Password"_s, u"密码："_s + u"tr0ub4dor，"_s},
        {u"Password"_s, u"Das Passwort für die Gäste ist "_s + u"tr0ub4dor"_s},
        {u"Password"_s, u"le mot de passe du Wi-Fi est « "_s + u"tr0ub4dor »"_s},
        {u"Password"_s, u"la contraseña del wifi es "_s + u"Verano-2024."_s},
        {u"Password"_s, u"пароль от вайфая — "_s + u"tr0ub4dor"_s},
        {u"Password"_s, u"Lösenordet är "_s + u"tr0ub4dor"_s},
        {u"Password"_s, u"Le mot de passe est le suivant : "_s + u"tr0ub4dor"_s},
        {u"Password"_s, u"Netflix PW:"_s + u"tr0ub4dor"_s},
        {u"Password"_s, u"Netflix PW "_s + u"tr0ub4dor"_s},
        {u"Password"_s, u"I changed the password to "_s + u"tr0ub4dor."_s},
        {u"Password"_s, u"Username/Password: anna / "_s + u"tr0ub4dor"_s},
        {u"Password"_s, u"Password: \n\n"_s + u"tr0ub4dor"_s},
        {u"Password"_s, u"Parola:\n"_s + u"tr0ub4dor"_s},
        {u"Password"_s, u"| **Passwort** | `"_s + u"tr0ub4dor` |"_s},
        {u"Password"_s, u"WIFI:T:WPA;S:Guests;P:"_s + u"correcthorse;;"_s},
        {u"Password"_s, u"Password for the wifi: "_s + u"tr0ub4dor"_s},
        {u"Password"_s, u"Mot de passe (invités) : "_s + u"tr0ub4dor"_s},
        {u"Password"_s, u"Contraseña wifi: "_s + u"tr0ub4dor"_s},
        {u"Password"_s, u"Clave del wifi: "_s + u"tr0ub4dor"_s},
        {u"Password"_s, u"Hasło do wifi to "_s + u"tr0ub4dor"_s},
        {u"Password"_s, u"The password is now "_s + u"tr0ub4dor"_s},
        {u"Password"_s, u"Das Passwort für die Gäste lautet ab heute "_s + u"tr0ub4dor"_s},
        {u"Password"_s, u"Benutzer anna, Kennwort "_s + u"tr0ub4dor"_s},
        {u"Password"_s, u"https://zoom.us/j/81234567890 Password for the wifi there: "_s + u"tr0ub4dor"_s},
        {u"Password"_s, u"define('DB_PASSWORD', '"_s + u"tr0ub4dor');"_s},
        {u"Password"_s, u"'password' => '"_s + u"tr0ub4dor',"_s},
        {u"Password"_s, u"<Key>Password</Key><Value Protected=\"True\">"_s + u"tr0ub4dor</Value>"_s},
        {u"Password"_s, u"jdbc:mysql://db.example/shop?password="_s + u"tr0ub4dor"_s},
        {u"Private key"_s, u"client-key-data: "_s + u"LS0tLS1CRUdJTiBSU0EgUFJJVkFURS"_s + key(80)},
        {u"Private key"_s, u"PrivateKey = "_s + key(43) + u'='},
        {u"Private key"_s, u"b3BlbnNzaC1rZXktdjE"_s + key(51) + u'\n' + key(70)},
        {u"Private key"_s, u"-----BEGIN OpenVPN Static key"_s + u" V1-----\n"_s + hex.left(32)},
        {u"Private key"_s, u"Private-Lines: 1\n"_s + key(48)},
        {u"Private key"_s, uR"({"kty":"OKP","d":")"_s + key(43) + u"\"}"_s},
        {u"Basic authorization"_s, u"Authorization: Basic "_s + u"dXNlcjpwYXNzd29yZA=="_s},
        {u"Basic authorization"_s, uR"({"auths":{"hub.example":{"auth":")"_s + u"dXNlcjpwYXNzd29yZA==\"}}}"_s},
        {u"Bearer token"_s, u"Authorization: token "_s + hex.left(40)},
        {u"Password"_s, u"username = anna\npassword = "_s + u"tr0ub4dor\n"_s},
        {u"Password"_s, u"802-11-wireless-security.psk:       "_s + u"tr0ub4dor"_s},
        {u"Password"_s, u"<property name=\"db.password\">"_s + u"tr0ub4dor</property>"_s},
        {u"Password of a command"_s, u"CREATE USER anna IDENTIFIED BY '"_s + u"troubador'"_s},
        {u"Password of a command"_s, u"ALTER ROLE anna WITH PASSWORD '"_s + u"troubador'"_s},
        {u"Password in a terminal"_s, u"anna@home:~$ pass show shop\n"_s + u"troubador\n"_s},
        {u"Secret for one-time codes"_s, u"otpauth://totp/Shop:anna?secret="_s + u"JBSWY3DPEHPK3PXP"_s},
        {u"WordPress secret"_s, u"define( 'DB_PASSWORD', '"_s + u"troubador' );"_s},
        {u"WordPress secret"_s, u"define('AUTH_KEY',         '"_s + key(32) + u"}|& "_s + key(28) + u"');"_s},
        {u"Password of a command"_s, u"mysqldump shop -u root -p"_s + u"tr0ub4dor"_s},
        {u"Password of a command"_s, u"machine example.com\n  login anna\n  password "_s + u"troubador"_s},
        {u"NVIDIA API key"_s, u"nvapi-"_s + key(64)},
        {u"Notion token"_s, u"ntn_"_s + u"12345678901"_s + key(35)},
        {u"Slack token"_s, u"slackToken = \"xoxb-"_s + u"123456789012-"_s + key(24) + u'"'},
        {u"API key"_s, u"const krakenToken = '"_s + key(40) + u'\''},
        {u"API key"_s, u"SECRET_KEY = 'django-insecure-"_s + u"4$k&9z!q@x7#l2p0w8u5v1r6t3y^m*n(b)c'"_s},
        {u"API key"_s, u"APP_KEY=base64:"_s + key(43) + u'='},
        {u"API key"_s, u"secret_key_base: "_s + hex.repeated(2)},
        {u"API key"_s, u"API key: "_s + hex.left(32)},
        {u"API key"_s, u"Your new personal access token is "_s + hex.left(40)},
        {u"API key"_s, u"Clé API\n"_s + hex.left(32)},
        {u"Password"_s, u"Password: "_s + u"Obvious-Camel-Window"_s},
        {u"Password"_s, u"The password is "_s + u"obvious-camel-paints-windows"_s},
        {u"Password"_s, u"BORG_PASSPHRASE="_s + u"correcthorse"_s},
        {u"Password"_s, u"auth: {user: 'anna', pass: '"_s + u"tr0ub4dor'}"_s},
        {u"Password"_s, u"User: anna\nPass: "_s + u"tr0ub4dor"_s},
        {u"Password"_s, u"login: anna / "_s + u"tr0ub4dor"_s},
        {u"Password"_s, u"gpg --passphrase "_s + u"tr0ub4dor"_s},
        {u"Password"_s, u"Username anna Password "_s + u"tr0ub4dor"_s},
        {u"Password"_s, u"User / password: anna / "_s + u"tr0ub4dor"_s},
        {u"Password"_s, u"Log in with the password \""_s + u"tr0ub4dor\"."_s},
        {u"Password"_s, u"INSERT INTO users (password, name) VALUES ('"_s + u"tr0ub4dor', 'Anna');"_s},
        {u"Password"_s, u"nmcli dev wifi connect Home password "_s + u"troubador"_s},
        {u"Password"_s, u"<User>anna</User><Pass encoding=\"base64\">"_s + u"dHJvdWJhZG9y</Pass>"_s},
        {u"Password"_s, u"WLAN-Netzwerkschlüssel (WPA2): "_s + u"4815 1623 4212 3456 7890\n"_s},
        {u"Password"_s, u"\nWi-Fi password\n"_s + u"tr0ub4dor\n"_s},
        {u"Password"_s, u"Your app password for your device\n\n"_s + u"trou bado ursi nger\n"_s},
        {u"Password"_s, u"User anna\nPass "_s + u"tr0ub4dor"_s},
        {u"Password"_s, u"remotepass = "_s + u"tr0ub4dor\n"_s},
        {u"Password"_s, u"[wifi-security]\npsk="_s + u"troubador"_s},
        {u"Password"_s, u"- name: DB_PASSWORD\n  value: "_s + u"tr0ub4dor"_s},
        {u"Password"_s, u"<input type=\"password\" value=\""_s + u"tr0ub4dor\">"_s},
        {u"Password of a command"_s, u"zip -r -P "_s + u"troubador photos.zip photos"_s},
        {u"Password of a command"_s, u"server.login(\"anna@mail.example\", \""_s + u"trou bado ursi nger\")"_s},
        {u"Password of a command"_s, u"$db = mysqli_connect('localhost', 'anna', '"_s + u"troubador1', 'shop');"_s},
        {u"Private key"_s, u"Private key: 0x"_s + hex.left(64)},
        {u"BitLocker recovery key"_s, u"123456-"_s.repeated(7) + u"123456"_s},
        {u"Recovery phrase"_s, u"Recovery phrase:\n1. "_s + u"lantern harbor "_s.repeated(6) + u'\n'},
        {u"Session cookie"_s, u"curl 'https://shop.example' -H 'Cookie: lang=de; PHPSESSID="_s + key(26) + u'\''},
        {u"Password"_s, u"\nUsername\nanna\n Password \r\n\n  "_s + u"tr0ub4dor \r\nShow password\nLog in"_s},
        {u"Password"_s, u"\nPasswort "_s + u"tr0ub4dor\n"_s},
        {u"Password"_s, uR"({"body": "Hi Ben\nPassword\n)"_s + u"tr0ub4dor\"}"_s},
        {u"Password"_s, u"ansible_become_pass: "_s + u"tr0ub4dor"_s},
        {u"Password"_s, u"WPA2 key: "_s + u"tr0ub4dor"_s},
        {u"Password"_s, u"I've reset your password to "_s + u"tr0ub4dor"_s},
        {u"Password of a command"_s, u"ALTER USER anna IDENTIFIED BY \""_s + u"troubador\""_s},
        {u"Password of a command"_s, u"db.example:5432:shop:anna:"_s + u"troubador"_s},
        {u"Password of a command"_s, u"mariadb-dump shop -p'"_s + u"troubador'"_s},
        {u"Password of a command"_s, u"redis-cli -h cache -a "_s + u"troubador"_s},
        {u"Password of a command"_s, u"smbclient //nas/photos -U anna%"_s + u"troubador"_s},
        {u"Password of a command"_s, u"ldapsearch -x -D cn=admin -w "_s + u"troubador"_s},
        {u"Password of a command"_s, u"xfreerdp3 /u:anna /p:"_s + u"troubador"_s},
        {u"Password of a command"_s, u"openssl pkcs12 -in a.p12 -passin pass:"_s + u"troubador"_s},
        {u"Password of a command"_s, u"echo '"_s + u"troubador' | sudo -S apt update"_s},
        {u"Bearer token"_s, u"curl -H 'PRIVATE-TOKEN: "_s + u"7Qm4ZrT9-Wb2KdV8_Ls5'"_s},
        {u"Discord token"_s, u"MTk4"_s + key(20) + u".Cl2FMQ."_s + key(27)},
        {u"Discord token"_s, u"https://discord.com/api/webhooks/"_s + u"123456789012345678/"_s + key(68)},
        {u"Secret for one-time codes"_s, u"Enter this setup key:\n"_s + u"jbsw y3dp ehpk 3pxp\n"_s},
        {u"Recovery codes"_s, u"Recovery codes\nKeep them safe.\n\n• "_s + u"a1b2c-d3e4f\n• b7c1d-9e2f3\n"_s},
        {u"Recovery codes"_s, u"Backup codes\n\n1. "_s + u"4815 1623\t6. 4234 5678\n"_s},
    };
    for (const auto& [type, secret] : cases)
        EXPECT_EQ(types(u"Überall "_s + secret + u" steht es."_s), QStringList{type}) << secret.toStdString();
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
        uR"(DB_PASSWORD=${DB_PASSWORD} DB_PASSWORD=<yours> DB_PASSWORD=your_password DB_PASSWORD="change-me")"_s,
        u"DB_PASSWORD=\nDB_HOST=localhost DB_PASSWORD=******** REQUIRE_PASSWORD=false MYSQL_PWD=$1"_s,
        uR"(PASSWORD=os.environ["PW"]; login(PASSWORD=settings.DB_PASSWORD, password=password2) PASSWORD==other)"_s,
        uR"({"password": "Password", "confirmPassword": "At least 8 characters"} PASSWORD: string; password = sha256(x))"_s,
        u"const password = userInput2;\n"_s,
        u"Passwort: mindestens 8 Zeichen. Mot de passe : 12 caractères. Пароль: не менее 8 символов. 密码：请输入8-16位字符"_s,
        u"The password is Base64 encoded, sha256-hashed and 12-digit. My password manager is KeePass2."_s,
        u"KeePass2 is the password manager that we use. I forgot my password for Office365 again."_s,
        u"https://us02web.zoom.us/j/845?pwd=Q2x1Yk1lZXRpbmcyMDI0 or zoom.us/j/845?from=a&pwd=Q2x1Yk1lZXRpbmcy"_s,
        u"https://zoom.us/j/812?pwd=a\nMeeting ID: 812 3456 7890\nPassword: 4fK9Qz https://firma.webex.com/firma/j.php"
        u"\r\nNuméro : 2345 678 9012\r\n\r\nMot de passe de la réunion : xJ3pQ7mNb2K"_s,
        u"Meeting number (access code): 2345 678 9012\nMeeting password: xJ3pQ7mNb2K\nJoin: https://firma.webex.com/j.php"_s,
        u"Microsoft Teams meeting\nMeeting ID: 345 678 901 23\nPasscode: aB3dE9"_s,
        u"https://news.example/unsubscribe?token=8f3a2b9c1d7e4f60a1b2 E-mail: anna@lee.example / +49-221-471120"_s,
        u"API request c9a646d3-9c61-4cb7-bfcd-ee2522c8f633 failed"_s,
        u"My password is in 1Password, and now 12-digit"_s,
        u"ALTER USER anna IDENTIFIED BY 'new_password'; define('DB_PASSWORD', 'password_here');"_s,
        u"define('AUTH_KEY', 'put your unique phrase here'); key-mgmt=wpa-psk\nWPA-PSK, WPA2"_s,
        u"Password reset request: INC0012345. Password hashing: bcrypt12 Κωδικός παραγγελίας: ORD2024-118"_s,
        u"<td>Password</td><td>Windows11</td> <h2>Password</h2>\n<p>Windows11 asks"_s,
        u"Reset your password: www.example.com/reset/3f9a21c8 or https://example.com/reset/3f9a21c8 Password expires on: 14.03.2024 Passwort: 2024-03-12"_s,
        u"Password reset hotline: 0800-1234567. Passwort vergessen? Ruf an: +4922147110. Password file: Invoice2024.pdf"_s,
        u"The most common password is 123456. In una parola: 10.000 euro. In una parola: 10000 euro"_s,
        u"'password' => 'required|string|min:8', define('DB_PASSWORD', getenv('DB_PASSWORD2'));"_s,
        u"PublicKey = "_s + key(43) + u"= certificate-authority-data: LS0tLS1CRUdJTiBDRVJUSUZJQ0FURS"_s + key(40),
        u"API call 12345, secret 2 of 3. Token ID\n"_s + u"0123456789abcdef"_s.repeated(2),
        u"Password: out-of-date. The password is one-time-only."_s,
        u"Ski pass: A1234567. The user can pass: level12a. SECRET_KEY=${SECRET_KEY_FROM_THE_VAULT_2024}"_s,
        u"SECRET_KEY = env('SECRET_KEY2'); CACHE_KEY=users-list-v2-2024-with-all-groups --password-file pw2024.txt"_s,
        u"Password managers\nKeePass2\n\nPassword\n1Password\n\nPassword\n8 characters\n\nPasswort vergessen?\nFrage2024"_s,
        u"Password\nWinter2024 was cold\nif (password policy2024)\n  password policy2024;\n"_s,
        u"nmcli dev wifi connect Home password $WIFI_PASSWORD; docker login -u anna --password-stdin"_s,
        u"Could you put the photos in a zip and send them to Jean-Pierre?"_s,
        u"Cookie: lang=de; theme=dark. Recovery phrase: write down all twelve words, then keep them in a safe place."_s,
        u"server.login(\"user\", \"password\"); passwordValue = field2.text; Password value: text"_s,
        u"I forgot my password Office365\nscp notes.txt anna@server.example:photos2024\nredis-cli -p 6379 get name"_s,
        u"Recovery codes\nEach code works once. Keep them in a safe place, or print them.\nSetup key: ask Anna"_s,
        u"New password;12,00 €\npasswd\t1:4.13+dfsg1\nA password is AES-256 encrypted, then argon2id hashed."_s,
    };
    for (const QString& text : cases)
        EXPECT_EQ(types(text), QStringList()) << text.toStdString();
}

TEST(SecretScannerTest, FindsPasswordsAndTokensInTables)
{
    const QString token = u"ghp_"_s + key(36);
    const std::pair<QString, QStringList> cases[] = {
        {u"name,url,username,password,note\nShop,https://shop.example/,anna,correcthorse,\n"_s,
         {u"Passwords in a table"_s}},
        {u"\"Title\",\"Password\",\"URL\"\r\n\"Shop\",\"tr0ub4dor\",\"\"\r\n"_s, {u"Passwords in a table"_s}},
        {u"Question: Nom d'utilisateur;Dienst;WLAN-Passwort\nAnna;Gäste;sommer\nBüro;Winter2024"_s,
         {u"Passwords in a table"_s}},
        {u"Site ; Mot de passe\nanna@mail.example ; printemps"_s, {u"Passwords in a table"_s}},
        {u"| Service | Mot de passe |\n|---|---|\n| Mail | Hiver2024 |"_s, {u"Passwords in a table"_s}},
        {u"Site       User    Password\nCity bank  anna    Winter2024\nShop       anna.b  sommer"_s,
         {u"Passwords in a table"_s}},
        {u"Dienst Benutzer Passwort\n\nBank anna Winter2024"_s, {u"Passwords in a table"_s}},
        {u"Meine Passwörter:\n- Shop: sommer\n\n- Bank: Winter2024"_s, {u"Passwords in a table"_s}},
        {u"Passwords\nShop - tr0ub4dor"_s, {u"Passwords in a table"_s}},
        {u"id|name|password\n1|anna|tr0ub4dor"_s, {u"Passwords in a table"_s}},
        {u"Moje hasła\nPoczta: ola@wp.pl Bocian85\nBank: ola / Kot-77x"_s, {u"Passwords in a table"_s}},
        {u"Nowe hasła\nTermin: piątek 14h30\nTemat: Konto"_s, {}},
        {u"Change password\nUser: anna1987\nTicket: INC0012345"_s, {}},
        {u"## Passwords\nLength: 12\nThey expire after 90 days: v2"_s, {}},
        {u"Option      Password  Default\n--log-in2   required  none"_s, {}},
        {u"Questions on passwords;Answers\nHow long?;At least 12, 2 of them digits.\nWho helps?;Ben, room B204."_s, {}},
        {u"Question;Password\nHow do I get into the wifi?;Winter2024"_s, {u"Passwords in a table"_s}},
        {u"I forgot my password\nfor the laptop T480s"_s, {}},
        {u"name,password\nBank,Winter2024\nGit,"_s + token, {u"GitHub token"_s, u"Passwords in a table"_s}},
        {u"connect(user, password,\n        host, 5432)"_s, {}},
        {u"Bring your name, password\nand 2 pens, please"_s, {}},
        {u"Account;New password\nBasic;5,00 €\nGold;90 days"_s, {}},
        {u"| Setting | Password |\n|---|---|\n| Length | 8 |"_s, {}},
        {u"apt\tbase-passwd\t3.6.1\napt\tbash\t5.2.15"_s, {}},
        {u"| Method | Password |\n|---|---|\n| keys | not needed |\n\n2 methods | 1 server"_s, {}},
    };
    for (const auto& [text, expected] : cases) {
        QStringList types;
        for (const DetectedSecret& secret : secretsByPattern(text))
            types.append(secret.type);
        EXPECT_EQ(types, expected) << text.toStdString();
    }
    EXPECT_EQ(secretsByPattern(u"see: name,password\nBank,Winter2024"_s).first().masked, u"name,password"_s);
    EXPECT_EQ(secretsByPattern(u"a,password\n1,b2\n\n"_s.repeated(100'000)).size(), 100);
}

TEST(SecretScannerTest, MasksTheMiddleOfSecrets)
{
    const QString token = u"ghp_"_s + key(36);
    const DetectedSecret found = DetectedSecret::of(u"GitHub token"_s, token);
    EXPECT_EQ(found.masked, u"ghp_••••"_s + token.right(4));
    EXPECT_EQ(SecretScanner::shared().scan(token + u' ' + token), QList({found, found}));

    const SecretScanner badges({{u"Badge"_s, uR"(№\d{4})"_s}});
    EXPECT_EQ(badges.scan(u"my №1234"_s), QList({DetectedSecret::of(u"Badge"_s, u"№1234"_s)}));
}

TEST(SecretScannerTest, RecognizesRepeatedSecrets)
{
    const auto hash = [](const QString& text) {
        const QList<DetectedSecret> secrets = SecretScanner::shared().scan(text);
        return secrets.size() == 1 ? secrets.front().hash : QByteArray();
    };
    const QString password = u"PASSWORD="_s + u"Xy7abcD9"_s;
    EXPECT_FALSE(hash(password).isEmpty());
    EXPECT_EQ(hash(password), hash(u'`' + password + u"`\nAnd why?"_s));

    for (const char* spelling : {"password = \"%1\"", "password=\"%1\"", "password: '%1'", "PASSWORD=%1",
                                 "{\"password\": \"%1\"}", R"({\"passwd\": \"%1\"})"}) {
        EXPECT_EQ(hash(QString::fromLatin1(spelling).arg(u"Xy7abcD9"_s)), hash(password)) << spelling;
        EXPECT_NE(hash(QString::fromLatin1(spelling).arg(u"Xy7abcD8"_s)), hash(password)) << spelling;
    }
    const auto valueHash = [](const QString& secret) { return DetectedSecret::of({}, secret).hash; };
    EXPECT_EQ(valueHash(u"Kennwort: geheim7"_s), valueHash(u"geheim7"_s));
    for (const QString& text :
         {u"mot de passe : geheim7"_s, u"Пароль от вайфая — geheim7,"_s,
          u"Das Passwort für die Gäste lautet geheim7."_s, u"Das Passwort ist jetzt geheim7."_s,
          u"**Contraseña:** `geheim7`"_s, u"Passwort:\n„geheim7“."_s, u"WIFI:S:Gäste;P:geheim7;;"_s,
          u"Password (guest): geheim7"_s, u"<password>geheim7</password>"_s, u"define('DB_PASSWORD', 'geheim7');"_s,
          u"'password' => 'geheim7'"_s, u"User anna, password geheim7"_s, u"Login: anna / geheim7"_s,
          u"INSERT INTO users (name, password) VALUES ('Anna', 'geheim7')"_s,
          u"nmcli dev wifi connect Home password geheim7"_s, u"Login\n Passwort\n\ngeheim7 \nHide"_s,
          u"Log in with the password geheim7."_s, u"geheim7 is the password for the shop."_s})
        EXPECT_EQ(hash(text), valueHash(u"geheim7"_s)) << text.toStdString();
    EXPECT_NE(valueHash(u"https://anna:geheim7@host"_s), valueHash(u"ftp://anna:geheim7@host"_s));
    EXPECT_NE(valueHash(u"Passwort: Sommer:2024"_s), valueHash(u"Passwort: Winter:2024"_s));
    EXPECT_NE(valueHash(u"ATATT3xFfGF0aaaa=1A2B3C4D"_s), valueHash(u"ATATT3xFfGF0bbbb=1A2B3C4D"_s))
        << "the beginning isn't a name";
    const auto masked = [](const QString& text) { return SecretScanner::shared().scan(text).value(0).masked; };
    EXPECT_EQ(masked(password), u"Xy••••9"_s);

    const QString hex = u"0123456789abcdef"_s.repeated(2);
    EXPECT_EQ(hash(u"Your API key is "_s + hex), valueHash(hex));
    EXPECT_EQ(hash(u"API key\n"_s + hex), valueHash(hex));

    // All keys of the same kind begin with the same characters.
    const QString begin = u"-----BEGIN OPENSSH PRIVATE"_s + u" KEY-----\n"_s + key(70);
    const QString encrypted = u"-----BEGIN RSA PRIVATE"_s +
                              u" KEY-----\nProc-Type: 4,ENCRYPTED\nDEK-Info: DES-EDE3-CBC,0123456789ABCDEF\n\n"_s;
    for (const QString& same : {begin, encrypted, encrypted + key(64)}) {
        const QString one = same + u'\n' + key(70) + u"\nab==\n-----END"_s;
        EXPECT_FALSE(hash(one).isEmpty());
        EXPECT_EQ(hash(one), hash(one + u" and more"_s));
        EXPECT_NE(hash(one), hash(same + u'\n' + key(71).mid(1) + u"\nab==\n-----END"_s));
    }
}

TEST(SecretScannerTest, SurvivesBadPatternsAndHostileText)
{
    const SecretScanner scanner({{u"unfinished"_s, u"(key"_s},
                                 {u"everything"_s, u"x*"_s},
                                 {u"between words"_s, uR"(\b)"_s},
                                 {u"nested"_s, u"(?:(?:a+)+)+!"_s},
                                 {u"to the end"_s, u"a(?:.*!)?"_s}});
    const QList<DetectedSecret> found = scanner.scan(u"a"_s.repeated(1'000'000));
    ASSERT_FALSE(found.isEmpty());
    for (const DetectedSecret& secret : found)
        EXPECT_EQ(secret.type, u"to the end"_s);

    for (const QString& text :
         {u"https://a:"_s, u"api_key=a"_s, u"eyJaaaaaaaaa."_s, u"user=a;"_s, u"PASSWORD=aaaaaa("_s})
        EXPECT_EQ(types(text.repeated(100'000)), QStringList()) << text.toStdString();
}
