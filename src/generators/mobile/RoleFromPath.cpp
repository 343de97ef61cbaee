/*
 * Tries the patterns of one framework in order on a path and returns the role of the first that
 * matches, or `other`.
 */
#include "generators/mobile/RoleFromPath.h"

#include <QRegularExpression>

using enum MobileFramework;

namespace {
/// The first match wins.
constexpr struct
{
    MobileFramework framework;
    // Order decides between overlapping patterns: Kotlin's "app/ui/models/User.kt" is a model,
    // although "/ui/" would also make it a screen. In the Swift patterns, only the folders ignore
    // case, so "Helpers/userservice.swift" matches none of them.
    QStringView pattern;
    FileRole role;
} rows[] = {
    {flutter, uR"((?i)_screen\.dart$)", FileRole::screen},
    {flutter, uR"((?i)models/|model\.dart)", FileRole::model},
    {flutter, uR"((?i)services/|service\.dart)", FileRole::service},
    {kotlin, u"(?i)/(models|data|entities)/", FileRole::model},
    {kotlin, u"(?i)/(services|repository)/", FileRole::service},
    {kotlin, u"(?i)/(screens|ui|compose)/", FileRole::screen},
    {reactNative, u"(?i)/(types|models|interfaces)/", FileRole::model},
    {reactNative, u"(?i)/(services|api)/", FileRole::service},
    {reactNative, u"(?i)/(screens|pages)/", FileRole::screen},
    {swiftUI, uR"((?i:services/)|Service\.swift)", FileRole::service},
    {swiftUI, uR"((?i:views/)|View\.swift)", FileRole::screen},
    {swiftUI, uR"((?i:models/)|Model\.swift)", FileRole::model},
};
} // namespace

FileRole roleFromPath(MobileFramework framework, const QString& path)
{
    for (const auto& row : rows) {
        if (row.framework == framework && path.contains(QRegularExpression(row.pattern.toString())))
            return row.role;
    }
    return FileRole::other;
}
