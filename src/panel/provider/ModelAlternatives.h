#pragma once

#include <QWidget>

class Label;

/// Explains why this computer can't use a provider, and what the user can choose instead.
class ModelAlternatives : public QWidget
{
public:
    explicit ModelAlternatives(QWidget* parent = nullptr);

    void setReason(const QString& reason);

private:
    Label* m_reason;
};
