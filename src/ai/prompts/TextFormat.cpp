#include "ai/prompts/TextFormat.h"

QString TextFormat::name() const
{
    static constexpr QStringView names[] = {u"translation", u"email", u"message",       u"slack",    u"terminal",
                                            u"code",        u"notes", u"defaultFormat", u"rawPrompt"};
    return names[kind].toString();
}
