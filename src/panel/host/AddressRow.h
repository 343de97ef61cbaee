#pragma once

#include "ui/Symbol.h"

#include <QWidget>

class Label;

/// One address of this machine, with a hint and a button that copies it.
class AddressRow : public QWidget
{
    Q_OBJECT

public:
    AddressRow(Symbol symbol, const QString& label, const QList<QWidget*>& controls = {});

    /// An empty one is shown as unavailable.
    void setAddress(const QString& address);
    void setHint(const QString& hint);
    /// Below the hint; an empty one takes no room.
    void setError(const QString& error);

private:
    Label* m_address;
    Label* m_hint;
    Label* m_error;
    QWidget* m_copyPlace;
};
