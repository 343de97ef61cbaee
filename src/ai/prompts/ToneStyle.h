#pragma once

#include "base/EnumTable.h"

#include <optional>
#include <QString>

enum class ToneStyle { automatic, formal, assertive, empathetic, concise, detailed, humorous };

struct ToneStyleInfo
{
    ToneStyle tone;
    QStringView name;
    QStringView emoji;
    /// The ID of the name in the user's language.
    const char* textId;
};

/// The tones from the first to the last position of the slider.
inline constexpr ToneStyleInfo toneStyles[] = {
    {ToneStyle::automatic, u"Auto", u"🔄", QT_TRID_NOOP("tone.auto")},
    {ToneStyle::formal, u"Formal", u"🎩", QT_TRID_NOOP("tone.formal")},
    {ToneStyle::assertive, u"Assertive", u"💪", QT_TRID_NOOP("tone.assertive")},
    {ToneStyle::empathetic, u"Empathetic", u"🤗", QT_TRID_NOOP("tone.empathetic")},
    {ToneStyle::concise, u"Concise", u"✂️", QT_TRID_NOOP("tone.concise")},
    {ToneStyle::detailed, u"Detailed", u"📝", QT_TRID_NOOP("tone.detailed")},
    {ToneStyle::humorous, u"Humorous", u"😄", QT_TRID_NOOP("tone.humorous")},
};
static_assert(isInEnumOrder(toneStyles, &ToneStyleInfo::tone));

/// Finds the tone with a stored name.
std::optional<ToneStyle> toneStyleFrom(QStringView name);
QString localizedName(ToneStyle tone);
