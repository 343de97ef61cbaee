/*
 * Fills a general template with the request, the answer and the feature's criteria.
 */
#include "ai/judgment/JudgmentPromptBuilder.h"

#include "base/text/TextTemplate.h"

using namespace Qt::StringLiterals;

QString JudgmentPromptBuilder::prompt(JudgmentPath path, const QString& originalPrompt, const QString& primaryOutput,
                                      bool hasPrivateNotes)
{
    // The path's name selects the file, so a new `JudgmentPath` needs a resource with a matching
    // name.
    const TextTemplate criteria(u":/ai/judgment/%1.txt"_s.arg(name(path)));
    return TextTemplate(u":/ai/judgment/prompt.txt"_s)
        .fill({
            {u"criteria"_s, criteria.fill({})},
            {u"originalPrompt"_s, originalPrompt},
            {u"primaryOutput"_s, primaryOutput},
            {u"hasPrivateNotes"_s, hasPrivateNotes},
        });
}
