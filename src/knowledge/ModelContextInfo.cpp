#include "knowledge/ModelContextInfo.h"

#include <algorithm>

namespace {

struct ContextWindow
{
    QStringView model;
    int tokens;
};

/// A row also applies to the model's variants, such as "phi3:mini".
constexpr ContextWindow contextWindows[] = {
    {u"gpt-4o", 128'000},
    {u"gpt-4-turbo", 128'000},
    {u"gpt-4", 8192},
    {u"gpt-3.5-turbo", 16'385},
    {u"claude-3-haiku", 200'000},
    {u"claude-3-sonnet", 200'000},
    {u"claude-3-opus", 200'000},
    {u"claude-3.5-sonnet", 200'000},
    {u"gemini-1.5-flash", 1'000'000},
    {u"gemini-1.5-pro", 2'000'000},
    {u"gemini-pro", 32'768},
    {u"llama-3.3-70b-versatile", 32'768},
    {u"llama-3.1-70b-versatile", 32'768},
    {u"mistral-small", 32'000},
    {u"mistral-medium", 32'000},
    {u"mistral-large", 128'000},
    {u"llama-3.1-sonar-small-128k-online", 128'000},
    {u"llama-3.1-sonar-large-128k-online", 128'000},
    {u"llama3.2", 8192},
    {u"llama3.1", 128'000},
    {u"qwen2.5-coder", 32'768},
    {u"mixtral", 32'768},
    {u"phi", 4096},
    {u"gemma", 8192},
    {u"codellama", 16'384},
    {u"deepseek-coder", 16'384},
    {u"deepseek-r1", 128'000},
};

int contextWindow(const QString& name)
{
    const QString withoutTag = name.section(u':', 0, 0);
    const auto isRelated = [&](QStringView model) { return name.startsWith(model) || model.startsWith(withoutTag); };
    auto found = std::ranges::find(contextWindows, QStringView(name), &ContextWindow::model);
    if (found == std::end(contextWindows))
        found = std::ranges::find_if(contextWindows, isRelated, &ContextWindow::model);
    return found == std::end(contextWindows) ? 8192 : found->tokens;
}

} // namespace

int ModelContextInfo::chunkBudget(const QString& modelName)
{
    constexpr double knowledgeShare = 0.3;
    constexpr int tokensPerChunk = 200;
    return std::clamp(int(contextWindow(modelName.toLower()) * knowledgeShare) / tokensPerChunk, 1, 15);
}
