#pragma once

#include <QScrollArea>

/// Scrolls vertically, and has no frame. The content is as wide as the view.
class ScrollView : public QScrollArea
{
public:
    explicit ScrollView(QWidget* parent = nullptr) : QScrollArea(parent)
    {
        setFrameShape(QFrame::NoFrame);
        setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
        setWidgetResizable(true);
    }

    /// Always leaves room for the scroll bar, so that lines don't wrap differently once the content needs it.
    void reserveScrollBar() { setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOn); }
};
