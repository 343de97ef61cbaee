#pragma once

#include "base/EnumTable.h"

#include <QStringView>

/// The features whose answers can be judged by a second model.
enum class JudgmentPath { rewrite, chat, codeGen, organizer, screenshot };

inline constexpr auto judgmentPathNames = enumTable<JudgmentPath, QStringView>({
    {JudgmentPath::rewrite, u"rewrite"},
    {JudgmentPath::chat, u"chat"},
    {JudgmentPath::codeGen, u"codeGen"},
    {JudgmentPath::organizer, u"organizer"},
    {JudgmentPath::screenshot, u"screenshot"},
});

constexpr QStringView name(JudgmentPath path)
{
    return judgmentPathNames[int(path)];
}
