#pragma once

#include "ui/DynamicBackgroundView.h"

/// An area where files can be dropped anywhere. It's highlighted while files are dragged over it.
class ChatDropTargetView : public DynamicBackgroundView
{
    Q_OBJECT

public:
    ChatDropTargetView();

Q_SIGNALS:
    void filesDropped(const QStringList& paths);

protected:
    void dragEnterEvent(QDragEnterEvent* event) override;
    void dragLeaveEvent(QDragLeaveEvent* event) override;
    void dropEvent(QDropEvent* event) override;

private:
    QWidget* m_highlight;
};
