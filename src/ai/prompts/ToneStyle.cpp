/*
 * Looks up tones in `toneStyles`, by exact name or by position, which works because the table is
 * in the order of the enum.
 */
#include "ai/prompts/ToneStyle.h"

#include <algorithm>
#include <QCoreApplication>

std::optional<ToneStyle> toneStyleFrom(QStringView name)
{
    const auto found = std::ranges::find(toneStyles, name, &ToneStyleInfo::name);
    return found == std::end(toneStyles) ? std::nullopt : std::optional(found->tone);
}

QString localizedName(ToneStyle tone)
{
    return qtTrId(toneStyles[int(tone)].textId);
}
