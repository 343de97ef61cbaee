#pragma once

#include "ui/DynamicBackgroundView.h"

/// A surface that takes files dropped anywhere on it, and shows while they are dragged over it that it will.
class ChatDropTargetView : public DynamicBackgroundView
{
    Q_OBJECT

public:
    explicit ChatDropTargetView(QWidget* parent = nullptr);

Q_SIGNALS:
    void filesDropped(const QStringList& paths);

protected:
    void dragEnterEvent(QDragEnterEvent* event) override;
    void dragLeaveEvent(QDragLeaveEvent* event) override;
    void dropEvent(QDropEvent* event) override;

private:
    QWidget* m_highlight;
};
