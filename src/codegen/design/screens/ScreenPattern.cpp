/*
 * Fills a built-in pattern's templates with an entity's name, and picks a pattern by how many of
 * its keywords a description contains.
 */
#include "codegen/design/screens/ScreenPattern.h"

#include <algorithm>

using namespace Qt::StringLiterals;

QList<ScreenDefinition> ScreenPattern::generateScreens(const QString& primaryModel) const
{
    // With the model "Book", "ListScreen" becomes "BookListScreen", while "SettingsScreen" stays
    // as it is. Screen names and links both go through here, so they still match afterwards.
    const auto named = [&](const QString& suffix) -> QString {
        const bool isStandalone =
            suffix.startsWith(u"Home") || suffix.startsWith(u"Settings") || suffix.startsWith(u"Dashboard");
        return isStandalone ? suffix : primaryModel + suffix;
    };
    QList<ScreenDefinition> result;
    for (ScreenTemplate screen : screens) {
        std::ranges::transform(screen.navigatesTo, screen.navigatesTo.begin(), named);
        result << ScreenDefinition{named(screen.nameSuffix), screen.purpose.replace(u"{Model}"_s, primaryModel),
                                   screen.modelsUsed.replaceInStrings(u"primary"_s, primaryModel), screen.navigatesTo,
                                   screen.uiElements};
    }
    return result;
}

std::optional<ScreenPattern> ScreenPattern::findBestMatch(const QString& description)
{
    const auto score = [&](const ScreenPattern& pattern) {
        return std::ranges::count_if(pattern.keywords, [&](const QString& keyword) {
            return description.contains(keyword, Qt::CaseInsensitive);
        });
    };
    // Of patterns with equal scores, the first in the library wins. The library must not be empty,
    // or this would dereference its end.
    const ScreenPattern& best = *std::ranges::max_element(library(), {}, score);
    return score(best) > 0 ? std::optional(best) : std::nullopt;
}
