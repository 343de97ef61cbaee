#pragma once

#include "codegen/design/screens/ScreenDefinition.h"

#include <QScrollArea>

/// A card for each screen, and below them what is wrong with their links.
class ScreenCards : public QScrollArea
{
public:
    ScreenCards();

    void showScreens(const QList<ScreenDefinition>& screens, const QStringList& warnings);
};
