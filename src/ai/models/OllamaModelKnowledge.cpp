/*
 * Judges Ollama models by parts of their names, using tables of fragments that are searched for
 * anywhere in a name. Only `canWrite` also looks at what the server says, and `areSame` compares
 * whole names once both have a tag.
 */
#include "ai/models/OllamaModelKnowledge.h"

#include <algorithm>
#include <QJsonArray>
#include <span>

using namespace Qt::StringLiterals;

namespace {
constexpr QStringView smallModelFragments[] = {
    u"qwen",     u"phi", u"gemma",          u"tinyllama",    u"stablelm",      u"orca-mini", u"neural-chat",
    u"starling", u"yi",  u"deepseek-coder", u"codellama:7b", u"codellama:13b", u"llama3.2",  u"mistral:7b",
};
constexpr QStringView largeModelMarkers[] = {
    u"llama3.1:70b", u"llama3.1:405b", u"codellama:34b", u"codellama:70b", u"mixtral", u"command-r",
};

constexpr QStringView reasoningModelFragments[] = {
    u"gpt-oss", u"qwq", u"deepseek-r1", u"magistral", u"thinking", u"reasoning", u"openthinker", u"exaone-deep",
};

/// Older servers don't say what a model can do, so go by its name.
constexpr QStringView vectorModelFragments[] = {u"embed", u"minilm", u"bge-", u"paraphrase-"};

struct OutputBudget
{
    QStringView fragment;
    int tokens;
};
// The first fragment found in the name decides, so a more specific one has to come before a
// general one. `maxOutputTokens` uses the result unchecked, so the table needs an entry that
// matches every name.
constexpr OutputBudget outputBudgets[] = {
    {u"qwen2.5-coder", 32768}, {u"qwen2.5:", 32768},  {u"mixtral", 32768},
    {u"deepseek-r1", 16384},   {u"deepseek:", 16384}, {u"", 8192},
};

bool hasOneOf(const QString& name, std::span<const QStringView> fragments)
{
    return std::ranges::any_of(fragments,
                               [&name](QStringView fragment) { return name.contains(fragment, Qt::CaseInsensitive); });
}
} // namespace

// A name that matches neither table counts as small: "llama3.1:8b" is small, but "llama3.1:70b"
// isn't.
bool OllamaModelKnowledge::isSmallModel(const QString& name)
{
    return hasOneOf(name, smallModelFragments) || !hasOneOf(name, largeModelMarkers);
}

int OllamaModelKnowledge::maxOutputTokens(const QString& name)
{
    const auto nameContains = [&name](QStringView fragment) { return name.contains(fragment, Qt::CaseInsensitive); };
    return std::ranges::find_if(outputBudgets, nameContains, &OutputBudget::fragment)->tokens;
}

bool OllamaModelKnowledge::alwaysReasons(const QString& name)
{
    return hasOneOf(name, reasoningModelFragments);
}

bool OllamaModelKnowledge::canWrite(const QJsonValue& model)
{
    // A missing list reads as an empty one, which leaves the decision to the name. The name can
    // also rule out a model that claims to write text.
    const QJsonArray capabilities = model[u"capabilities"].toArray();
    return (capabilities.isEmpty() || capabilities.contains(u"completion"_s)) &&
           !hasOneOf(model[u"name"].toString(), vectorModelFragments);
}

bool OllamaModelKnowledge::areSame(const QString& name, const QString& other)
{
    // An earlier colon belongs to the address of the model's registry.
    const auto tagged = [](const QString& name) {
        // In "host:5000/llama3.2", the part after the last slash has no colon, so the name becomes
        // "host:5000/llama3.2:latest".
        return name.section(u'/', -1).contains(u':') ? name : name + u":latest"_s;
    };
    return tagged(name).compare(tagged(other), Qt::CaseInsensitive) == 0;
}
