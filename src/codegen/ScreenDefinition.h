#pragma once

#include <QStringList>

/// A screen of the generated application.
struct ScreenDefinition
{
    QString name;
    QString purpose; ///< what the user does on it
    QStringList modelsUsed = {};
    QStringList navigatesTo = {};
    QStringList uiElements = {};

    bool operator==(const ScreenDefinition&) const = default;
};
