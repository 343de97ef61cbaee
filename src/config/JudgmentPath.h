#pragma once

#include <QStringView>

/// The features whose answers a second model can judge.
enum class JudgmentPath { rewrite, chat, codeGen, organizer, screenshot };

inline constexpr QStringView judgmentPathNames[] = {u"rewrite", u"chat", u"codeGen", u"organizer", u"screenshot"};

constexpr QStringView name(JudgmentPath path)
{
    return judgmentPathNames[int(path)];
}
