#pragma once

#include "ui/Symbol.h"

#include <QWidget>

/// A symbol by itself, such as the icon before a title.
class SymbolView : public QWidget
{
public:
    explicit SymbolView(Symbol symbol, int size = 16, DynamicColor color = Theme::Color::iconDefault);

    void setSymbol(Symbol symbol, DynamicColor color = Theme::Color::iconDefault);

protected:
    void paintEvent(QPaintEvent* event) override;

private:
    QIcon m_icon;
};
