#include "ai/secrets/SecretPatterns.h"

#include "ai/secrets/PasswordPatterns.h"

using namespace Qt::StringLiterals;

namespace {
const QString uuid = u"[0-9a-f]{8}(?:-[0-9a-f]{4}){3}-[0-9a-f]{12}"_s;

/// A value after any name that ends with "token", "secret", or "key", as in `slackToken = "…"`. Without quotes, it
/// could be a variable, so fewer characters are allowed.
QString namedTokens()
{
    const QString name = u"(?i)(?:token|secret|api[_-]?key|access[_-]?key)"_s;
    const QString operators = uR"((?:\\?["'])?\s{0,4}(?:string\s)?(?::{0,3}=|=>|[.?]=|[:,>])\s{0,4})"_s;
    return name + operators +
           uR"((?:\\?["'`][a-z/+=_.-]{0,15}[0-9][\w/+=.~-]{13,}\\?["'`]|[a-z]{0,15}[0-9][a-z0-9]{13,}(?:[\s"'`\\<]|$)))"_s;
}

/// The value of a constant or of a variable in an `.env` file, such as the key with which a website signs its cookies.
QString variables()
{
    const QString name = u"(?:SECRET|TOKEN|(?:ACCESS|API|APP|ENCRYPTION|MASTER|PRIVATE|SECRET|SERVICE|SIGNING)_KEY)"_s;
    return uR"((?-i:%1(?:=|\s?[:=]\s?["'])["']?[^\s"'$<>{}()/.%][^\s"'<>{}()/]{0,15}[0-9][^\s"']{15,}))"_s.arg(name);
}

/// A key after its name, as websites show it and people write it: "Your API key is …", or "Clé API" with the key below.
QString labeledKeys()
{
    const QString name =
        uR"((?:\b(?:access|api|auth|bot|client|secret) (?:key|secret|token)|\bAPI[ -]\pL+|\pL+ (?:de |d['’])?API))"_s;
    const QString verb = u"(?: is| ist| est| es)"_s;
    const QString separator = uR"((?:[\s:|"'`*]|\\[nrt]))"_s;
    return uR"((?:%1%2?%3|\b(?:secret|token)(?:%2|\s?(?:[\n:|]|\\n)))%3{0,7}(?:[a-z]{1,8}[_-])?(?:[a-z]{0,15}[0-9][a-z0-9]{15,}|%4))"_s
        .arg(name, verb, separator, uuid);
}

/// A private key with all its long lines. The first lines are the same in most keys of a kind, so if the user lets one
/// key pass, the next one must still be found. Also matches a whole key in Base64, in which "PRIVATE" has three
/// spellings, the single line of a WireGuard key or of a wallet's, and an OpenSSH key without its first line.
QString privateKeys()
{
    const QString lineEnd = uR"((?:\\[nr]|[^A-Za-z0-9\\]){1,20})"_s;
    const QString lines = u"(?:%1[A-Za-z0-9+/]{30,})+"_s.arg(lineEnd);
    return uR"((?:\b(?:PRIVATE KEY(?: BLOCK)?|Static key V1)-----(?:%2|%1(?:Proc-Type|Version)(?:[\s!-~]{0,150}?%2)?)|)"
           uR"(\bPrivate-Lines: [0-9]+%2|\bb3BlbnNzaC1rZXktdjE[A-Za-z0-9+/]{30,}(?:%2)?|)"
           uR"(\\?"d\\?"\s?:\s?\\?"[\w-]{40,}\\?"|)"
           uR"(\bLS0tLS1CRUdJTi[A-Za-z0-9]{0,20}(?:UFJJVkFURS|QUklWQVRF|BSSVZBVEUg)[A-Za-z0-9+/=]*|)"
           uR"((?i:(?:private|pre-?shared)[ _-]?key)%3["']?(?:[A-Za-z0-9+/]{43}=|(?:0x)?[0-9a-fA-F]{64})))"_s.arg(
               lineEnd, lines, assignment);
}
} // namespace

// Each pattern begins with fixed text. Otherwise, it would also match hashes, and slow down every search. If only a
// name such as "api_key" indicates a secret, the value must have a digit near its beginning, which names in code seldom
// have.
SecretPatterns wellKnownSecrets()
{
    return {
        // Models
        {u"Anthropic API key"_s, wordStart + uR"(sk-ant-[\w-]{20,})"_s},
        {u"Google API key"_s, wordStart + uR"((?:AIza[\w-]{35}|AQ\.[\w-]{30,}))"_s},
        {u"Groq API key"_s, wordStart + uR"(gsk_[A-Za-z0-9]{32,})"_s},
        {u"Hugging Face token"_s, wordStart + uR"((?:hf|api_org)_[A-Za-z0-9]{30,})"_s},
        {u"NVIDIA API key"_s, wordStart + uR"(nvapi-[\w-]{40,})"_s},
        {u"OpenAI API key"_s, wordStart + uR"(sk-(?:(?:proj|svcacct|admin)-[\w-]{20,}|[A-Za-z0-9]{20,}))"_s},
        {u"OpenRouter API key"_s, wordStart + uR"(sk-or-v1-[0-9a-f]{32,})"_s},
        {u"Perplexity API key"_s, wordStart + uR"(pplx-[A-Za-z0-9]{32,})"_s},
        {u"xAI API key"_s, wordStart + uR"(xai-[A-Za-z0-9]{32,})"_s},

        // Code and packages
        {u"Docker Hub token"_s, wordStart + uR"(dckr_[op]at_[\w-]{27,})"_s},
        {u"GitHub token"_s, wordStart + uR"((?:gh[opsur]_[A-Za-z0-9]{36}|github_pat_\w{40,}))"_s},
        {u"GitLab token"_s,
         wordStart + uR"((?:gl(?:agent|cbt|dt|ffct|ft|imt|oas|pat|ptt|rt|soat)-|GR1348941)[\w-]{20,})"_s},
        {u"npm token"_s, wordStart + uR"(npm_[A-Za-z0-9]{36})"_s},
        {u"PyPI token"_s, wordStart + uR"(pypi-AgE[\w-]{50,})"_s},
        {u"RubyGems token"_s, wordStart + uR"(rubygems_[0-9a-f]{48})"_s},
        {u"Sourcegraph token"_s, wordStart + uR"(sgp_(?:[0-9a-f]{16}_|local_)?[0-9a-f]{40})"_s},

        // Clouds
        {u"1Password secret"_s, wordStart + uR"((?:ops_eyJ[\w+/]{40,}|A3-[A-Z0-9]{6}-[A-Z0-9-]{26,}))"_s},
        {u"age key"_s, wordStart + uR"(AGE-SECRET-KEY-1[A-Z0-9]{50,})"_s},
        {u"Alibaba access key"_s, wordStart + uR"(LTAI[A-Za-z0-9]{20}\b)"_s},
        {u"AWS access key"_s, wordStart + uR"((?:(?:A3T[A-Z0-9]|A[BKS]IA|ACCA)[A-Z0-9]{16}\b|ABSK[\w+/]{40,}))"_s},
        {u"Azure client secret"_s, uR"([0-9]Q~[\w.~-]{31,34})"_s},
        {u"Azure storage key"_s, wordStart + uR"(AccountKey=[A-Za-z0-9+/]{86}==)"_s},
        {u"Cloudflare key"_s, wordStart + uR"(v1\.0-[0-9a-f]{24}-[0-9a-f]{40,})"_s},
        {u"Databricks token"_s, wordStart + uR"(dapi[0-9a-f]{32})"_s},
        {u"DigitalOcean token"_s, wordStart + uR"(do[opr]_v1_[0-9a-f]{40,})"_s},
        {u"Doppler token"_s, wordStart + uR"(dp\.(?:audit|ct|pt|sa|scim|st)\.[\w.-]{40,})"_s},
        {u"Fly.io token"_s, wordStart + uR"((?:fo1_[\w-]{43}|fm(?:1[ar]|2)_[\w+/]{40,}))"_s},
        {u"Google OAuth secret"_s, wordStart + uR"(GOCSPX-[\w-]{28})"_s},
        {u"Google OAuth token"_s, wordStart + uR"(ya29\.[\w-]{20,})"_s},
        {u"Heroku API key"_s, wordStart + uR"(HRKU-AA[\w-]{50,})"_s},
        {u"OpenShift token"_s, wordStart + uR"(sha256~[\w-]{43})"_s},
        {u"PlanetScale secret"_s, wordStart + uR"(pscale_(?:oauth|pw|tkn)_[\w=.-]{32,})"_s},
        {u"Pulumi token"_s, wordStart + uR"(pul-[0-9a-f]{40})"_s},
        {u"Terraform token"_s, uR"(\.atlasv1\.[\w=-]{40,})"_s},
        {u"Vault token"_s, wordStart + uR"(hv[bs]\.[\w-]{40,})"_s},

        // Other services
        {u"Airtable token"_s, wordStart + uR"(pat[A-Za-z0-9]{14}\.[0-9a-f]{40,})"_s},
        {u"Atlassian token"_s, wordStart + uR"(AT[AC]TT3[\w=-]{40,})"_s},
        {u"Brevo API key"_s, wordStart + uR"(xkeysib-[0-9a-f]{40,}-[A-Za-z0-9]{16})"_s},
        {u"Discord token"_s,
         wordStart +
             uR"((?:[MNO][DTjz][A-Za-z0-9]{22,26}\.[\w-]{6}\.[\w-]{27,}|discord(?:app)?\.com/api/webhooks/[0-9]+/[\w-]{40,}))"_s},
        {u"Dynatrace token"_s, wordStart + uR"(dt0[a-z][0-9]{2}\.[A-Z0-9a-z]{24}\.[A-Z0-9a-z]{64})"_s},
        {u"Figma token"_s, wordStart + uR"(figd_[\w-]{40,})"_s},
        {u"Grafana token"_s, wordStart + uR"((?:glsa_\w{41}|glc_[A-Za-z0-9+/]{32,}|eyJrIjoi[A-Za-z0-9+/]{40,}))"_s},
        {u"Linear API key"_s, wordStart + uR"(lin_(?:api|oauth)_[A-Za-z0-9]{40})"_s},
        {u"Mailchimp API key"_s, wordStart + uR"([0-9a-f]{32}-us[0-9]{1,2}\b)"_s},
        {u"New Relic key"_s, wordStart + uR"(NR(?:AK|II|JS)-[\w-]{19,})"_s},
        {u"Notion token"_s, wordStart + uR"((?:ntn_[0-9]{11}[A-Za-z0-9]{30,}|secret_[A-Za-z0-9]{43}\b))"_s},
        {u"Postman API key"_s, wordStart + uR"(PMAK-[0-9a-f]{24}-[0-9a-f]{34})"_s},
        {u"Sentry token"_s, wordStart + uR"(sntry(?:s_eyJ[\w+/=]{40,}|u_[0-9a-f]{40,}))"_s},
        {u"Square token"_s, wordStart + uR"((?:EAAA|sq0(?:atp|csp)-)[\w-]{22,60}\b)"_s},
        {u"SendGrid API key"_s, wordStart + uR"(SG\.[\w-]{22}\.[\w-]{43})"_s},
        {u"Shopify token"_s, wordStart + uR"(shp(?:at|ca|pa|ss)_[0-9a-fA-F]{32})"_s},
        {u"Slack token"_s,
         wordStart + uR"((?:xox[abeoprs]-(?:[0-9][A-Za-z0-9-]{10,}|[A-Za-z0-9]{20,})|xapp-[0-9]-[A-Za-z0-9-]{20,}))"_s},
        {u"Slack webhook"_s, wordStart + uR"(hooks\.slack\.com/(?:services|triggers|workflows)/[\w/]{30,})"_s},
        {u"Stripe key"_s, wordStart + uR"((?:[rs]k_(?:live|prod|test)|whsec)_[A-Za-z0-9]{16,})"_s},
        {u"Telegram bot token"_s, wordStart + uR"([0-9]{8,16}:A[\w-]{34})"_s},
        {u"Twilio API key"_s, wordStart + uR"(SK[0-9a-f]{32}\b)"_s},
        // Tokens with a distinctive prefix, and no underscore after it as in names in code.
        {u"Access token"_s,
         wordStart +
             uR"((?:access-(?:development|production|sandbox)-[0-9a-f]{8}-|A{20}|[ps]at\.[\w-]{22}\.|(?:FLWSECK_TEST|ico|keypair|pat|tk-us|tskey-(?:api|auth)|fio-u)-|)"
             uR"((?:duffel_(?:live|test)|nfp|pnu|r8|rdme|sbp|shippo_(?:live|test)|sm_[aps]at|tfp)_|EZ[AT]K|AKCp|CLOJARS_))"
             uR"([A-Za-z0-9=-]{16,})"_s},

        // Everywhere
        {u"BitLocker recovery key"_s, wordStart + uR"((?:[0-9]{6}-){7}[0-9]{6})"_s},
        {u"Recovery phrase"_s,
         uR"((?i:(?:recovery|secret|seed) (?:phrase|words))[^\n:]*[:\n]\s*)"
         uR"((?:(?:[0-9]{1,2}[.)]? )?[a-z]{3,8}\s+){11,23}(?:[0-9]{1,2}[.)]? )?[a-z]{3,8}[ \t]*(?m:$))"_s},
        {u"Recovery codes"_s,
         uR"((?i)(?:(?:(?:back-?up|recovery)[ -]?|wiederherstellungs)codes?|c[oó]d(?:e|igo)s de (?:r[eé]cup|respaldo|secours)\pL*)\b)"
         uR"((?:[^\n:]*[:\n]){1,4}(?:(?:\W|\\n)*(?:[0-9]{1,2}[.)]\s+)?)"
         uR"((?:[0-9]{4} [0-9]{4}|[0-9a-z]{4,6}-[0-9a-z]{4,6}|[a-z]{0,5}[0-9][0-9a-z]{7,})\b){2,})"_s},
        // The browser's developer tools copy it as part of a command.
        {u"Session cookie"_s, wordStart + uR"((?i)(?:cookie["']?:\s?["']?|\s(?:-b|--cookie)\s["'])(?:[^\n"']*[;\s])?)"
                                          uR"([\w.-]*(?:auth|logged|sess|sid|token)[\w.-]*=[^\s;"'$<{]{16,})"_s},
        {u"API key"_s, uR"((?i)(?:api|access|auth|client|secret)[_-]?(?:key(?:_base)?|token|secret))"_s + assignment +
                           uR"((?:\\?["'])?(?:[a-z/+]{0,15}[0-9][a-z0-9/+]{19,}|)"_s + uuid + u")|"_s + namedTokens() +
                           u'|' + labeledKeys() + u'|' + variables()},
        {u"Basic authorization"_s, uR"((?i)(?:authorization(?:\\?["'])?\s{0,4}[:=,]\s{0,4}(?:\\?["'])?basic\s{1,4}|)"
                                   uR"("auths"[^}]+"auth":\s{0,4}")[a-z0-9+/]{8,}={0,2})"_s},
        {u"Bearer token"_s,
         wordStart +
             uR"((?i)(?:bearer|authorization: token|(?:auth|deploy|job|private)-token:)\s{1,4}[a-z.+/~-]{0,15}[0-9][\w.+/~-]{15,})"_s},
        {u"Connection string with a password"_s,
         wordStart + uR"((?i:[a-z][a-z0-9+]{1,20}://[^\s:/@"'<>]*:[^\s:/@"'<>{}$*(][^\s:/@"'<>{}*]{2,}@)"
                     uR"(|(?:user(?: ?id|name)?|uid)=[^\s=;&"'<>]+[;&]\s?(?:password|pwd)=[^\s;&"'<>{}$*(]{3,}))"_s},
        {u"JSON Web Token"_s, wordStart + uR"((?:eyJ[\w-]{8,}\.eyJ[\w-]{8,}\.[\w-]{16,}|ZXlK[A-Za-z0-9+/]{60,}))"_s},
        {PasswordPatterns::type, PasswordPatterns::afterName()},
        {u"Password of a command"_s,
         wordStart +
             uR"((?:(?:(?:docker\slogin|mongosh?|sshpass)\s(?:[^\n]*\s)?-p\s?|(?:7z|(?:mariadb|mysql)(?:-?(?:admin|dump))?)\s(?:[^\n]*\s)?-p|)"
             uR"(zip (?:[^\n]* )?-P\s?|redis-cli\s(?:[^\n]*\s)?-a\s|ldap[a-z]+\s[^\n]*\s-w\s?|smbclient\s[^\n]*-U\s?[^\s%]+%|)"
             uR"((?:wl|x)?freerdp[0-9]?\s[^\n]*/p:|openssl\s[^\n]*\spass:)["']?[^\s"'$<=-][^\s"'<]{3,}|)"
             uR"(echo\s["']?[^\s"'$<|]{4,}["']?\s?\|\s?sudo\s(?:[^\n]*\s)?-S|)"
             uR"(curl\s[^\n]{0,120}(?:-u|--user)\s{1,2}["']?[^\s:"'$<]{1,40}:[^\s"'$<*]{4,}|)"
             uR"((?:login\(|auth=\(|(?:mysqli?_connect|new (?:mysqli|PDO))\(["'][^"'\n]*["'],\s?)["'][^\s"']+["'],\s?["'](?:[^\s"']{4,}[0-9][^\s"']*|(?:[a-z]{4} ){3}[a-z]{4})["']|)"
             uR"(machine\s+\S+\s+login\s+\S+\s+password\s+[^\s"'$<*]{4,}|)"
             uR"((?:54[0-9]{2}|\*:\*):[^\s:]+:[^\s:]+:[^\s:"'$<*]{5,}|)" // .pgpass
             uR"((?i:identified (?:with \S+ )?by|(?:with|encrypted) password) '[^\s'$<%*:]{4,}'|)"
             uR"((?:IDENTIFIED|(?i:user) \S+ identified) (?i:by) "[^\s"$<%*:]{4,}"))"_s},
        // What a terminal shows below a command such as "pass show shop".
        {u"Password in a terminal"_s,
         uR"([$#%>❯] (?:(?:go)?pass (?:(?:otp|show) [^\n]+|[\w@.-]+/\S+)|secret-tool lookup [^\n]+|wg genkey)\n\S{4,})"_s},
        {u"Private key"_s, privateKeys()},
        {u"Secret for one-time codes"_s,
         uR"((?i)\b(?:otpauth://\S+secret=[a-z2-7]{16,}|(?:secret|setup) key[^\n:]*[:\n]\s*(?:[a-z2-7]{4} ?){4,}(?:[\r"\\]|(?m:$))))"_s},
        {u"WordPress secret"_s,
         uR"(\bdefine\(\s?["'](?:\w+_(?:KEY|SALT)["'],\s+["'][^"'\n]{50,}|\w*_PASSWORD["'],\s+["'][^\s"'_]{4,})["'])"_s},
    };
}
