#pragma once

#include <QWidget>

/// The name of a file that goes with a question. It gets narrower where there is little room.
class AttachmentTag : public QWidget
{
    Q_OBJECT

public:
    explicit AttachmentTag(const QString& name, QWidget* parent = nullptr);

    /// Adds the button behind `removeWanted`.
    void setRemovable();

    QSize sizeHint() const override;
    QSize minimumSizeHint() const override;

Q_SIGNALS:
    void removeWanted();

protected:
    void paintEvent(QPaintEvent* event) override;

private:
    int buttonWidth() const;

    QString m_name;
    QWidget* m_remove = nullptr;
};
