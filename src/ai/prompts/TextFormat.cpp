/*
 * Maps each kind of text to a fixed name; as kinds are stored under these names, renaming one
 * would break what's already stored.
 */
#include "ai/prompts/TextFormat.h"

#include "base/EnumTable.h"

QString TextFormat::name() const
{
    static constexpr auto names = enumTable<Kind, QStringView>({
        {translation, u"translation"},
        {email, u"email"},
        {message, u"message"},
        {slack, u"slack"},
        {terminal, u"terminal"},
        {code, u"code"},
        {notes, u"notes"},
        {defaultFormat, u"defaultFormat"},
        {rawPrompt, u"rawPrompt"},
    });
    return names[kind].toString();
}
