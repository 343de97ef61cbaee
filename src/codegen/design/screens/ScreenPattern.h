#pragma once

#include "codegen/design/screens/ScreenDefinition.h"

#include <optional>

/// A built-in set of screens that can replace the model's design.
struct ScreenPattern
{
    struct ScreenTemplate
    {
        QString nameSuffix;      ///< added to the entity's name
        QString purpose;         ///< "{Model}" is replaced by the entity's name
        QStringList modelsUsed;  ///< "primary" is replaced by the entity's name
        QStringList navigatesTo; ///< name suffixes
        QStringList uiElements;
    };

    QString id;
    const char* nameId;
    QString description;
    QStringList keywords;
    QString navigationPattern;
    QList<ScreenTemplate> screens;

    QString displayName() const { return qtTrId(nameId); }
    QList<ScreenDefinition> generateScreens(const QString& primaryModel) const;

    /// All patterns, in the order in which they're offered.
    static const QList<ScreenPattern>& library();
    /// The pattern with the most keywords in the description of an app. Empty if no keyword matches.
    static std::optional<ScreenPattern> findBestMatch(const QString& description);
};
