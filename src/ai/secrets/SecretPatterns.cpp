#include "ai/secrets/SecretPatterns.h"

using namespace Qt::StringLiterals;

// A pattern begins with a fixed text: what may begin anywhere also finds hashes, and slows down every search.
// Where only a name such as "api_key" tells a secret, its value must have a digit early on, which names in code seldom
// have.
SecretPatterns wellKnownSecrets()
{
    return {
        // Models
        {u"Anthropic API key"_s, uR"(\bsk-ant-[\w-]{20,})"_s},
        {u"Google API key"_s, uR"(\bAIza[\w-]{35})"_s},
        {u"Groq API key"_s, uR"(\bgsk_[A-Za-z0-9]{32,})"_s},
        {u"Hugging Face token"_s, uR"(\bhf_[A-Za-z0-9]{30,})"_s},
        {u"OpenAI API key"_s, uR"(\bsk-(?:(?:proj|svcacct|admin)-[\w-]{20,}|[A-Za-z0-9]{20,}))"_s},
        {u"OpenRouter API key"_s, uR"(\bsk-or-v1-[0-9a-f]{32,})"_s},
        {u"Perplexity API key"_s, uR"(\bpplx-[A-Za-z0-9]{32,})"_s},
        {u"xAI API key"_s, uR"(\bxai-[A-Za-z0-9]{32,})"_s},

        // Code and packages
        {u"Docker Hub token"_s, uR"(\bdckr_[op]at_[\w-]{27,})"_s},
        {u"GitHub token"_s, uR"(\b(?:gh[opsur]_[A-Za-z0-9]{36}|github_pat_\w{40,}))"_s},
        {u"GitLab token"_s, uR"(\bgl(?:pat|dt|rt|ptt)-[\w-]{20,})"_s},
        {u"npm token"_s, uR"(\bnpm_[A-Za-z0-9]{36})"_s},
        {u"PyPI token"_s, uR"(\bpypi-AgE[\w-]{50,})"_s},

        // Clouds
        {u"AWS access key"_s, uR"(\b(?:AKIA|ASIA)[A-Z0-9]{16}\b)"_s},
        {u"Azure storage key"_s, uR"(\bAccountKey=[A-Za-z0-9+/]{86}==)"_s},
        {u"DigitalOcean token"_s, uR"(\bdo[opr]_v1_[0-9a-f]{64})"_s},
        {u"Google OAuth secret"_s, uR"(\bGOCSPX-[\w-]{28})"_s},
        {u"Google OAuth token"_s, uR"(\bya29\.[\w-]{20,})"_s},

        // Other services
        {u"SendGrid API key"_s, uR"(\bSG\.[\w-]{22}\.[\w-]{43})"_s},
        {u"Shopify token"_s, uR"(\bshp(?:at|ca|pa|ss)_[0-9a-fA-F]{32})"_s},
        {u"Slack token"_s, uR"(\bxox[abeoprs]-[0-9][A-Za-z0-9-]{10,})"_s},
        {u"Slack webhook"_s, uR"(\bhooks\.slack\.com/services/T\w+/B\w+/\w{20,})"_s},
        {u"Stripe key"_s, uR"(\b(?:[rs]k_(?:live|test)|whsec)_[A-Za-z0-9]{16,})"_s},
        {u"Telegram bot token"_s, uR"(\b[0-9]{8,10}:AA[\w-]{33})"_s},
        {u"Twilio API key"_s, uR"(\bSK[0-9a-f]{32}\b)"_s},

        // Everywhere
        {u"API key"_s, uR"((?i)(?:api|access|auth|client|secret)[_-]?(?:key|token|secret)["']?\s{0,4}[:=]\s{0,4}["']?)"
                       uR"([a-z/+]{0,15}[0-9][a-z0-9/+]{19,})"_s},
        {u"Bearer token"_s, uR"((?i)\bbearer\s{1,4}[a-z.+/~-]{0,15}[0-9][\w.+/~-]{15,})"_s},
        {u"Connection string with a password"_s,
         uR"((?i)\b(?:amqps?|https?|mariadb|mongodb(?:\+srv)?|mssql|mysql|postgres(?:ql)?|rediss?|s?ftp|smtps?|sqlserver))"
         uR"(://[^\s:/@"'<>]*:[^\s:/@"'<>{}$*(][^\s:/@"'<>{}*]{2,}@)"
         uR"(|\b(?:user(?: ?id|name)?|uid)=[^\s=;&"'<>]+[;&]\s?(?:password|pwd)=[^\s;&"'<>{}$*(]{3,})"_s},
        {u"JSON Web Token"_s, uR"(\beyJ[\w-]{8,}\.eyJ[\w-]{8,}\.[\w-]{16,})"_s},
        {u"Private key"_s, uR"(\bPRIVATE KEY(?: BLOCK)?-----(?:\\[nr]|[^A-Za-z0-9\\]){1,20})"
                           uR"((?:Proc-Type|Version|[A-Za-z0-9+/]{30}))"_s},
    };
}
