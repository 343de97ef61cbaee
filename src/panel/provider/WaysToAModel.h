#pragma once

#include <QWidget>

class Label;

/// For a provider that this computer can't have: why, and what the user can choose in its place.
class WaysToAModel : public QWidget
{
    Q_OBJECT

public:
    explicit WaysToAModel(QWidget* parent = nullptr);

    void setReason(const QString& reason);

private:
    Label* m_reason;
};
