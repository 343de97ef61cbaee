#pragma once

#include "ui/Symbol.h"

#include <QWidget>

class Label;

/// One of this computer's addresses, with a hint and a button to copy it.
class AddressRow : public QWidget
{
public:
    AddressRow(Symbol symbol, const QString& label, const QList<QWidget*>& controls = {});

    /// Shows an empty address as unavailable.
    void setAddress(const QString& address);
    void setHint(const QString& hint);
    /// Shows an error below the hint, or removes it if the text is empty.
    void setError(const QString& error);

private:
    Label* m_address;
    Label* m_hint;
    Label* m_error;
    QWidget* m_copyButtonSlot;
};
