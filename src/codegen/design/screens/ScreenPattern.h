#pragma once

#include "codegen/design/screens/ScreenDefinition.h"

#include <optional>

/// A built-in flow of screens, which can stand in for a model's design.
struct ScreenPattern
{
    struct ScreenTemplate
    {
        QString nameSuffix;      ///< behind the entity's name
        QString purpose;         ///< "{Model}" stands for the entity
        QStringList modelsUsed;  ///< "primary" stands for the entity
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

    /// In the order in which they are offered.
    static const QList<ScreenPattern>& library();
    /// The first with the most keywords in the description of an app; nothing when none has any.
    static std::optional<ScreenPattern> findBestMatch(const QString& description);
};
