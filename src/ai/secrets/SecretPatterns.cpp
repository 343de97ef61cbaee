#include "ai/secrets/SecretPatterns.h"

using namespace Qt::StringLiterals;

namespace {
/// The keys of well-known services. Each begins with fixed text. Otherwise, it would also match hashes.
constexpr std::pair<QStringView, QStringView> keys[] = {
    // Models
    {u"Anthropic API key", uR"(sk-ant-[\w-]{20,})"},
    {u"Google API key", uR"(AIza[\w-]{35}|AQ\.[\w-]{30,})"},
    {u"Groq API key", uR"(gsk_[A-Za-z0-9]{32,})"},
    {u"Hugging Face token", uR"((?:hf|api_org)_[A-Za-z0-9]{30,})"},
    {u"NVIDIA API key", uR"(nvapi-[\w-]{40,})"},
    {u"OpenAI API key", uR"(sk-(?:(?:proj|svcacct|admin)-[\w-]{20,}|[A-Za-z0-9]{20,}))"},
    {u"OpenRouter API key", uR"(sk-or-v1-[0-9a-f]{32,})"},
    {u"Perplexity API key", uR"(pplx-[A-Za-z0-9]{32,})"},
    {u"xAI API key", uR"(xai-[A-Za-z0-9]{32,})"},

    // Code and packages
    {u"Django secret key", uR"(django-insecure-[^\s"']{30,})"},
    {u"Docker Hub token", uR"(dckr_[op]at_[\w-]{27,})"},
    {u"GitHub token", uR"(gh[opsur]_[A-Za-z0-9]{36}|github_pat_\w{40,})"},
    {u"GitLab token", uR"((?:gl(?:agent|cbt|dt|ffct|ft|imt|oas|pat|ptt|rt|soat)-|GR1348941)[\w-]{20,})"},
    {u"npm token", uR"(npm_[A-Za-z0-9]{36})"},
    {u"PyPI token", uR"(pypi-AgE[\w-]{50,})"},
    {u"RubyGems token", uR"(rubygems_[0-9a-f]{48})"},
    {u"Sourcegraph token", uR"(sgp_(?:[0-9a-f]{16}_|local_)?[0-9a-f]{40})"},

    // Clouds
    {u"1Password secret", uR"(ops_eyJ[\w+/]{40,}|A3-[A-Z0-9]{6}-[A-Z0-9-]{26,})"},
    {u"age key", uR"(AGE-SECRET-KEY-1[A-Z0-9]{50,})"},
    {u"Alibaba access key", uR"(LTAI[A-Za-z0-9]{20}\b)"},
    {u"AWS access key", uR"((?:A3T[A-Z0-9]|A[BKS]IA|ACCA)[A-Z0-9]{16}\b|ABSK[\w+/]{40,})"},
    {u"Azure client secret", uR"([0-9]Q~[\w.~-]{31,34})"},
    {u"Azure storage key", uR"(AccountKey=[A-Za-z0-9+/]{86}==)"},
    {u"Cloudflare key", uR"(v1\.0-[0-9a-f]{24}-[0-9a-f]{40,})"},
    {u"Databricks token", uR"(dapi[0-9a-f]{32})"},
    {u"DigitalOcean token", uR"(do[opr]_v1_[0-9a-f]{40,})"},
    {u"Doppler token", uR"(dp\.(?:audit|ct|pt|sa|scim|st)\.[\w.-]{40,})"},
    {u"Fly.io token", uR"(fo1_[\w-]{43}|fm(?:1[ar]|2)_[\w+/]{40,})"},
    {u"Google OAuth secret", uR"(GOCSPX-[\w-]{28})"},
    {u"Google OAuth token", uR"(ya29\.[\w-]{20,})"},
    {u"Heroku API key", uR"(HRKU-AA[\w-]{50,})"},
    {u"OpenShift token", uR"(sha256~[\w-]{43})"},
    {u"PlanetScale secret", uR"(pscale_(?:oauth|pw|tkn)_[\w=.-]{32,})"},
    {u"Pulumi token", uR"(pul-[0-9a-f]{40})"},
    {u"Terraform token", uR"(\.atlasv1\.[\w=-]{40,})"},
    {u"Vault token", uR"(hv[bs]\.[\w-]{40,})"},

    // Other services
    {u"Airtable token", uR"(pat[A-Za-z0-9]{14}\.[0-9a-f]{40,})"},
    {u"Atlassian token", uR"(AT[AC]TT3[\w=-]{40,})"},
    {u"Brevo API key", uR"(xkeysib-[0-9a-f]{40,}-[A-Za-z0-9]{16})"},
    {u"Discord token",
     uR"([MNO][DTjz][A-Za-z0-9]{22,26}\.[\w-]{6}\.[\w-]{27,}|discord(?:app)?\.com/api/webhooks/[0-9]+/[\w-]{40,})"},
    {u"Dynatrace token", uR"(dt0[a-z][0-9]{2}\.[A-Z0-9a-z]{24}\.[A-Z0-9a-z]{64})"},
    {u"Figma token", uR"(figd_[\w-]{40,})"},
    {u"Grafana token", uR"(glsa_\w{41}|glc_[A-Za-z0-9+/]{32,}|eyJrIjoi[A-Za-z0-9+/]{40,})"},
    {u"Linear API key", uR"(lin_(?:api|oauth)_[A-Za-z0-9]{40})"},
    {u"Mailchimp API key", uR"([0-9a-f]{32}-us[0-9]{1,2}\b)"},
    {u"New Relic key", uR"(NR(?:AK|II|JS)-[\w-]{19,})"},
    {u"Notion token", uR"(ntn_[0-9]{11}[A-Za-z0-9]{30,}|secret_[A-Za-z0-9]{43}\b)"},
    {u"Postman API key", uR"(PMAK-[0-9a-f]{24}-[0-9a-f]{34})"},
    {u"Sentry token", uR"(sntry(?:s_eyJ[\w+/=]{40,}|u_[0-9a-f]{40,}))"},
    {u"Square token", uR"(sq0(?:atp|csp)-[\w-]{22,60}\b)"},
    {u"SendGrid API key", uR"(SG\.[\w-]{22}\.[\w-]{43})"},
    {u"Shopify token", uR"(shp(?:at|ca|pa|ss)_[0-9a-fA-F]{32})"},
    {u"Slack token", uR"(xox[abeoprs]-(?:[0-9][A-Za-z0-9-]{10,}|[A-Za-z0-9]{20,})|xapp-[0-9]-[A-Za-z0-9-]{20,})"},
    {u"Slack webhook", uR"(hooks\.slack\.com/(?:services|triggers|workflows)/[\w/]{30,})"},
    {u"Stripe key", uR"((?:[rs]k_(?:live|prod|test)|whsec)_[A-Za-z0-9]{16,})"},
    {u"Telegram bot token", uR"([0-9]{8,16}:A[\w-]{34})"},
    {u"Twilio API key", uR"(SK[0-9a-f]{32}\b)"},
    {u"Access token",
     uR"((?:access-(?:development|production|sandbox)-[0-9a-f]{8}-|[ps]at\.[\w-]{22}\.|)"
     uR"((?:FLWSECK_TEST|ico|keypair|pat|tk-us|tskey-(?:api|auth)|fio-u)-|)"
     uR"((?:duffel_(?:live|test)|nfp|pnu|r8|rdme|sbp|shippo_(?:live|test)|sm_[aps]at|tfp)_|EZ[AT]K|AKCp|CLOJARS_))"
     uR"([A-Za-z0-9=-]{16,})"},
    {u"Private key",
     uR"(LS0tLS1CRUdJTi[A-Za-z0-9]{0,20}(?:UFJJVkFURS|QUklWQVRF|BSSVZBVEUg)[A-Za-z0-9+/=]{20,})"}, // as Base64
    {u"JSON Web Token", uR"(eyJ[\w-]{8,}\.eyJ[\w-]{8,}\.[\w-]{16,})"},
};

const QString name =
    uR"((?:pass(?:w(?:or)?d|phrase)|passw[oö]rt|kennwort|mots? de passe|contrase(?:ñ|n[y\x{303}]?)a|senha|)"
    uR"(palavra-passe|wachtwoord|has[łl]o|heslo|парол[ьяи]|parol[aă](?: d['’]ordine)?|şifre|lösenord|adgangskode|)"
    uR"(passord|salasana|jelszó|κωδικός|密[码碼]|パスワード|비밀번호)[a-z]{0,3})"_s;

/// The parameters of a link are only secret to the program that made it: "?pwd=…", "&unsubscribe_token=…"
const QString notInLink = uR"((?:^|[^\w?&])[\w.-]*)"_s;
const QString nameInSettings = uR"((?:%1|%2(?:\b|_)(?:pass|psk|pwd|secret)))"_s.arg(name, notInLink);
const QString assignment = uR"(["'`]?\s{0,4}(?:=>|:?=|:)\s{0,4})"_s;

/// What passwords consist of, apart from periods and question marks. Those may also end the sentence.
const QString characters = uR"(\w!#$%&*+/@^~À-ž-)"_s;
/// In code, a parenthesis follows the name of a function.
const QString end = uR"([.?]?(?:[^(%1.?]|$))"_s.arg(characters);
/// Without quotation marks, a word that has no digit could be anything.
const QString wordWithDigit = uR"(([%1.?]*(?:[%1.?]{4}\d|\d[%1.?]{3}[%1])(?:[%1.?]*[%1])?)%2)"_s.arg(characters, end);

const QStringList passwords = {
    // password = "…", 'password' => '…', define('DB_PASSWORD', '…')
    uR"((?i)(?:%1%2|(?-i:PASSWORD["'], ?))["'`]([^\s"'`<({$%•*][^\s"'`|]{4,63})["'`])"_s.arg(nameInSettings,
                                                                                             assignment),
    // <password>…</password>, <Key>Password</Key><Value>…</Value>
    uR"((?i)%1(?:</Key>\s*<Value[^>]*)?>([^\s<>]{5,64})</)"_s.arg(name),
    // DB_PASSWORD=…
    uR"((?:^|[\s"'])[A-Z_]*PASS(?:WORD|WD|PHRASE)?=["']?([%1.?]*[%1]{5})%2)"_s.arg(characters, end),
    // Password: …, password=…, "The password for the guests is …", "log in with the password …"
    uR"((?i)(?:(?:%1|\bpw)(?:(?: [^\s.,:;=<>()\[\]]{1,4}(?: [^\s.,:;=<>()\[\]]+){0,5})?)"
    uR"((?:[* ]{0,4}[:：]| (?:is|was|ist|lautet|est|es|è|é|to|är|er|—|–|-) )| )|%2 ?=)["'`„“«* ]{0,4}%3)"_s.arg(
        name, nameInSettings, wordWithDigit),
    // Speech recognition puts a space before the digits: "The password for the guests is sunflower 4711"
    uR"((?i)%1(?: [^\s.,:;=<>()\[\]]+){0,6} (?:is|ist|lautet|est|es|è|é) (\pL{3,} \d{3,})\b)"_s.arg(name),
    // In a line with nothing else, any word is a password, also in a quoted email: "> Password: …"
    uR"((?im)^[ \t>*-]*%1 ?: ([%2.?]{5,})[ \t\r]*$)"_s.arg(name, characters),
    // The same goes for settings below a user's name.
    uR"((?im)(?:user|login|benutzer|utilis|usu|mail|account|konto)[\w -]*["']?\s?[:=]\s*[^\s:=]+\s[\s>]*)"
    uR"([^\s:=]*%1[ \t]{0,4}[:=][ \t]{0,4}([%2.?]{5,})[ \t]*$)"_s.arg(nameInSettings, characters),
    // Commands, SQL, and addresses
    uR"(\b(?:mysql|mariadb)[\w-]* (?:[^\n]* )?-p["']?([^\s"'$<-][^\s"']{3,}))"_s,
    uR"(\bsshpass -p ?["']?([^\s"'$<]{4,}))"_s,
    uR"(\bcurl (?:[^\n]* )?(?:-u|--user)[ =]["']?[^\s:"']+:([^\s"'$<]{4,}))"_s,
    uR"((?i)(?:user|role|grant)\b[^\n;]+(?:identified (?:with \S+ )?by|password) ['"]([^\s'"$<%]{4,})['"])"_s,
    uR"(//[^\s:/@"'<>\[\]]*:([^\s:/@"'<>{}$*(\[][^\s:/@"'<>{}*]{2,})@)"_s,
    // What a browser exports: the first password below "url,username,password"
    uR"((?i)url"?,"?username"?,"?password"?[^\n]*\n[^\n]*?://[^,\n]*,[^,\n]*,"?([^",\n]{3,}))"_s,
};

const QStringList namedKeys = {
    uR"((?i)%1(?:(?:access|api|auth|private|secret)[ _-]?key(?:_base)?|secret|token)(?:%2| is ))"
    uR"(["'`]?([a-z_/+-]{0,15}\d[\w/+=~-]{15,})(?:[^\w.(]|$))"_s.arg(notInLink, assignment),
    uR"((?i)authorization%1["']?(?:basic|bearer|token)\s+([\w+/=.~-]{12,}))"_s.arg(assignment),
};

/// The secret is everything up to the last line, because keys of the same kind begin alike.
const QString privateKey = uR"((?:PRIVATE KEY(?: BLOCK)?-----|Static key V1-----|Private-Lines: \d+)[^A-Za-z0-9]+)"
                           uR"((?:[A-Z][\w-]+: [^\n]+\s+){0,3}([A-Za-z0-9+/]{30,}[^-]*))"_s;
} // namespace

QString passwordName()
{
    return name;
}

SecretPatterns wellKnownSecrets()
{
    SecretPatterns patterns;
    for (const auto& [type, key] : keys)
        patterns.append({type.toString(), uR"((?:\b|_)(%1))"_s.arg(key)});
    for (const QString& expression : passwords)
        patterns.append({u"Password"_s, expression});
    for (const QString& expression : namedKeys)
        patterns.append({u"API key"_s, expression});
    patterns.append({u"Private key"_s, privateKey});
    return patterns;
}

QString placeholders()
{
    const QStringList expressions = {
        uR"(x{4}|\.\.\.|example|redacted|^enc\[)"_s,
        uR"(^[^\pL]*$|^0x|^/\w+/|@[\w-]+\.[a-z]|^(?:aes|base|https?|md|pkcs|sha|utf)\W?\d)"_s, // numbers, files, names
        uR"(^(?:string|str|true|false|none|null|required|optional|admin|root|postgres)$|:$)"_s,
        uR"(^\D*(?:%1|pass|pwd|secret)\D*$|^(?:change|your|user|test)\D*$|[-_](?:pass|password|secret)$|^%1\d$)"_s.arg(
            name),
        uR"(^[$%]|^@?(?:[a-z]{1,15}[._])+[a-z]{1,15}$|^(?-i:[A-Z][A-Z\d]*(?:_[A-Z\d]+)+)$)"_s, // variables
    };
    return u"(?i)"_s + expressions.join(u'|');
}
