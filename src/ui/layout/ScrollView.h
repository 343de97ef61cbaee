#pragma once

#include <QScrollArea>

/// Scrolls its content up and down, without a frame. The content is as wide as the view.
class ScrollView : public QScrollArea
{
public:
    explicit ScrollView(QWidget* parent = nullptr) : QScrollArea(parent)
    {
        setFrameShape(QFrame::NoFrame);
        setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
        setWidgetResizable(true);
    }

    /// Keeps the scroll bar's place free, so that no line is broken anew when the content grows beyond the view.
    void reserveScrollBar() { setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOn); }
};
