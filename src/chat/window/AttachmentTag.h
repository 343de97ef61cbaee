#pragma once

#include <QWidget>

/// The name of a file that is sent with a question. It shrinks if there's not enough space.
class AttachmentTag : public QWidget
{
    Q_OBJECT

public:
    explicit AttachmentTag(const QString& name);

    /// Adds the button that emits `removalRequested`.
    void setRemovable();

    QSize sizeHint() const override;
    QSize minimumSizeHint() const override;

Q_SIGNALS:
    void removalRequested();

protected:
    void paintEvent(QPaintEvent* event) override;

private:
    int buttonWidth() const;

    QString m_name;
    QWidget* m_remove = nullptr;
};
