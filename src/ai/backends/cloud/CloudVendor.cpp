/*
 * Holds the fixed table of cloud vendors and finds a row by its provider, so that the same service
 * code can talk to all of them.
 */
#include "ai/backends/cloud/CloudVendor.h"

#include <algorithm>

using namespace Qt::StringLiterals;
using enum AIProvider;

const CloudVendor& cloudVendor(AIProvider provider)
{
    // Built on the first call and kept until the program ends. Rows that stop after the check path
    // use the defaults of `CloudVendor`.
    static const CloudVendor vendors[] = {
        {anthropic, &anthropicDialect, u"https://api.anthropic.com"_s, u"/v1/messages"_s, u"/v1/models/%1"_s},
        {gemini, &geminiDialect, u"https://generativelanguage.googleapis.com"_s, u"/v1beta/models/%1:generateContent"_s,
         u"/v1beta/models/%1"_s},
        {groq, &openAIDialect, u"https://api.groq.com"_s, u"/openai/v1/chat/completions"_s, u"/openai/v1/models/%1"_s},
        {mistral, &openAIDialect, u"https://api.mistral.ai"_s, u"/v1/chat/completions"_s, u"/v1/models/%1"_s},
        {openAI, &openAIDialect, u"https://api.openai.com"_s, u"/v1/chat/completions"_s, u"/v1/models/%1"_s},
        {perplexity, &agentDialect, u"https://api.perplexity.ai"_s, u"/v1/responses"_s, u"/v1/models"_s, false,
         u"web_search"_s},
    };
    return *std::ranges::find(vendors, provider, &CloudVendor::provider);
}
