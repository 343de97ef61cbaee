#pragma once

#include "ui/labels/Label.h"

struct ActionService;

/// Says what a service needs and doesn't have; else it is hidden. Looks anew whenever the widget beside it appears.
class MissingNote : public Label
{
    Q_OBJECT

public:
    MissingNote(const ActionService& service, QWidget* beside);

protected:
    bool eventFilter(QObject* beside, QEvent* event) override;

private:
    const ActionService& m_service;
};
