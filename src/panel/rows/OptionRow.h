#pragma once

#include "ui/Symbol.h"

#include <QAbstractButton>

class SymbolView;

/// One of several values in a `SettingsCard`. The chosen one has a check mark.
class OptionRow : public QAbstractButton
{
public:
    OptionRow(Symbol icon, const QString& title, QWidget* parent = nullptr);

protected:
    void paintEvent(QPaintEvent* event) override;

private:
    SymbolView* m_checkMark;
};
