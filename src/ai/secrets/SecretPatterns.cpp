#include "ai/secrets/SecretPatterns.h"

using namespace Qt::StringLiterals;

namespace {
/// Between a name and its value. In JSON that stands inside a string, quotes are escaped.
const QString assignment = uR"((?:\\?["'])?\s{0,4}[:=]\s{0,4})"_s;
const QString uuid = u"[0-9a-f]{8}(?:-[0-9a-f]{4}){3}-[0-9a-f]{12}"_s;

/// Any literal in an environment variable. In YAML and in code it needs a digit, or every label would be one.
QString passwords()
{
    const QString variable = u"(?:PASSWORD|PASSWD|_PASS|_PWD)"_s;
    const QString first = uR"([^\s"'`\\<>(){}\[\]$%*=/.])"_s; // not a reference, a mask, a comparison or a path
    const QString rest = uR"([^\s"'`\\<>(){}\[\]])"_s;
    const QString withDigit = u"(?:%1(?:%2{3,}[0-9]%2*|%2*[0-9]%2{3,})|[0-9]%2{4,})"_s.arg(first, rest);
    const QString quote = uR"((?:\\?["']))"_s;
    return u"(?:%1=%2?%3%4{4,}|%1: %2?%5|(?i:passw(?:or)?d)%6%2%5)"_s.arg(variable, quote, first, rest, withDigit,
                                                                          assignment) +
           uR"((?:[\s"'`\\]|$))"_s;
}
} // namespace

// A pattern begins with a fixed text: what may begin anywhere also finds hashes, and slows down every search.
// Where only a name such as "api_key" tells a secret, its value must have a digit early on, which names in code seldom
// have.
SecretPatterns wellKnownSecrets()
{
    return {
        // Models
        {u"Anthropic API key"_s, wordStart + uR"(sk-ant-[\w-]{20,})"_s},
        {u"Google API key"_s, wordStart + uR"(AIza[\w-]{35})"_s},
        {u"Groq API key"_s, wordStart + uR"(gsk_[A-Za-z0-9]{32,})"_s},
        {u"Hugging Face token"_s, wordStart + uR"(hf_[A-Za-z0-9]{30,})"_s},
        {u"OpenAI API key"_s, wordStart + uR"(sk-(?:(?:proj|svcacct|admin)-[\w-]{20,}|[A-Za-z0-9]{20,}))"_s},
        {u"OpenRouter API key"_s, wordStart + uR"(sk-or-v1-[0-9a-f]{32,})"_s},
        {u"Perplexity API key"_s, wordStart + uR"(pplx-[A-Za-z0-9]{32,})"_s},
        {u"xAI API key"_s, wordStart + uR"(xai-[A-Za-z0-9]{32,})"_s},

        // Code and packages
        {u"Docker Hub token"_s, wordStart + uR"(dckr_[op]at_[\w-]{27,})"_s},
        {u"GitHub token"_s, wordStart + uR"((?:gh[opsur]_[A-Za-z0-9]{36}|github_pat_\w{40,}))"_s},
        {u"GitLab token"_s, wordStart + uR"(gl(?:pat|dt|rt|ptt)-[\w-]{20,})"_s},
        {u"npm token"_s, wordStart + uR"(npm_[A-Za-z0-9]{36})"_s},
        {u"PyPI token"_s, wordStart + uR"(pypi-AgE[\w-]{50,})"_s},

        // Clouds
        {u"AWS access key"_s, wordStart + uR"((?:AKIA|ASIA)[A-Z0-9]{16}\b)"_s},
        {u"Azure storage key"_s, wordStart + uR"(AccountKey=[A-Za-z0-9+/]{86}==)"_s},
        {u"DigitalOcean token"_s, wordStart + uR"(do[opr]_v1_[0-9a-f]{64})"_s},
        {u"Google OAuth secret"_s, wordStart + uR"(GOCSPX-[\w-]{28})"_s},
        {u"Google OAuth token"_s, wordStart + uR"(ya29\.[\w-]{20,})"_s},

        // Other services
        {u"SendGrid API key"_s, wordStart + uR"(SG\.[\w-]{22}\.[\w-]{43})"_s},
        {u"Shopify token"_s, wordStart + uR"(shp(?:at|ca|pa|ss)_[0-9a-fA-F]{32})"_s},
        {u"Slack token"_s, wordStart + uR"(xox[abeoprs]-[0-9][A-Za-z0-9-]{10,})"_s},
        {u"Slack webhook"_s, wordStart + uR"(hooks\.slack\.com/services/T\w+/B\w+/\w{20,})"_s},
        {u"Stripe key"_s, wordStart + uR"((?:[rs]k_(?:live|test)|whsec)_[A-Za-z0-9]{16,})"_s},
        {u"Telegram bot token"_s, wordStart + uR"([0-9]{8,10}:AA[\w-]{33})"_s},
        {u"Twilio API key"_s, wordStart + uR"(SK[0-9a-f]{32}\b)"_s},

        // Everywhere
        {u"API key"_s, uR"((?i)(?:api|access|auth|client|secret)[_-]?(?:key|token|secret))"_s + assignment +
                           uR"((?:\\?["'])?(?:[a-z/+]{0,15}[0-9][a-z0-9/+]{19,}|)"_s + uuid + u')'},
        {u"Bearer token"_s, wordStart + uR"((?i)bearer\s{1,4}[a-z.+/~-]{0,15}[0-9][\w.+/~-]{15,})"_s},
        {u"Connection string with a password"_s,
         wordStart +
             uR"((?i:(?:amqps?|https?|mariadb|mongodb(?:\+srv)?|mssql|mysql|postgres(?:ql)?|rediss?|s?ftp|smtps?|sqlserver))"
             uR"(://[^\s:/@"'<>]*:[^\s:/@"'<>{}$*(][^\s:/@"'<>{}*]{2,}@)"
             uR"(|(?:user(?: ?id|name)?|uid)=[^\s=;&"'<>]+[;&]\s?(?:password|pwd)=[^\s;&"'<>{}$*(]{3,}))"_s},
        {u"JSON Web Token"_s, wordStart + uR"(eyJ[\w-]{8,}\.eyJ[\w-]{8,}\.[\w-]{16,})"_s},
        {u"Password"_s, passwords()},
        {u"Private key"_s, uR"(\bPRIVATE KEY(?: BLOCK)?-----(?:\\[nr]|[^A-Za-z0-9\\]){1,20})"
                           uR"((?:Proc-Type|Version|[A-Za-z0-9+/]{30}))"_s},
    };
}
