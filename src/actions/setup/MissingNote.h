#pragma once

#include "ui/labels/Label.h"

struct ActionService;

/// Says what a service still needs. Hidden if nothing is missing. Checks again whenever the widget next to it appears.
class MissingNote : public Label
{
public:
    MissingNote(const ActionService& service, QWidget* neighbor);

protected:
    bool eventFilter(QObject* neighbor, QEvent* event) override;

private:
    const ActionService& m_service;
};
