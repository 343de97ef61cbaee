#pragma once

#include "ui/Symbol.h"

#include <QAbstractButton>

class SymbolView;

/// One of several values that stand below each other in a `SettingsCard`. A check mark shows the chosen one.
class OptionRow : public QAbstractButton
{
    Q_OBJECT

public:
    OptionRow(Symbol icon, const QString& title, QWidget* parent = nullptr);

protected:
    void paintEvent(QPaintEvent* event) override;

private:
    SymbolView* m_mark;
};
