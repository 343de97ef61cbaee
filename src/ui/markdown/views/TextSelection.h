#pragma once

#include "base/Task.h"

#include <QList>
#include <QObject>
#include <QPoint>

class DocumentView;

/// The selected text in an answer. It can extend over all of the answer's views, in the order in which they were added.
class TextSelection : public QObject
{
public:
    explicit TextSelection(QObject* parent = nullptr);

    void add(DocumentView* view) { m_views.append(view); }

    void begin(DocumentView* view, int position);
    void extendTo(DocumentView* view, int position);
    /// Extends the selection to the pointer. Keeps scrolling while the pointer is held at an edge.
    void extendTo(const QPoint& onScreen);
    /// Call this when the mouse button is released.
    void finish();
    void selectAll();
    void clear();

    bool isEmpty() const { return m_start == m_end; }
    QString text() const;
    void copy() const;

private:
    /// The index of a view, and a position in it.
    struct Place
    {
        qsizetype view = -1; ///< -1 means that nothing is selected
        int position = 0;

        auto operator<=>(const Place&) const = default;
    };

    void select(Place start, Place end);

    QList<DocumentView*> m_views;
    Place m_start; ///< where the user started, which may be after the end
    Place m_end;
    QPoint m_pointer;
    SingleShotTimer m_scrollTimer;
};
