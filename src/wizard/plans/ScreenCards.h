#pragma once

#include "codegen/design/screens/ScreenDefinition.h"

#include <QScrollArea>

/// A card for each screen, and warnings about their links below.
class ScreenCards : public QScrollArea
{
public:
    ScreenCards();

    void showScreens(const QList<ScreenDefinition>& screens, const QStringList& warnings);
};
