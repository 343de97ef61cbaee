#pragma once

#include <QWidget>

class Label;

/// A status: a colored dot and a short text.
class StatusLabel : public QWidget
{
    Q_OBJECT

public:
    enum class Status { neutral, success, warning, danger };

    explicit StatusLabel(const QString& text = {}, Status status = Status::neutral, QWidget* parent = nullptr);

    void setStatus(const QString& text, Status status);

protected:
    void paintEvent(QPaintEvent* event) override;

private:
    Status m_status;
    Label* m_text;
};
