#pragma once

#include <QList>
#include <QObject>
#include <QPoint>
#include <QTimer>

class SelectableView;

/// What the user has selected in one answer. It runs through all of the answer's views, in the order they were added.
class TextSelection : public QObject
{
    Q_OBJECT

public:
    explicit TextSelection(QObject* parent = nullptr);

    void add(SelectableView* view) { m_views.append(view); }

    void begin(SelectableView* view, int position);
    void extendTo(SelectableView* view, int position);
    /// To the pointer. While that is held at an edge, the text scrolls on under it.
    void extendTo(const QPoint& onScreen);
    /// The pointer has been let go.
    void finish();
    void selectAll();
    void clear();

    bool isEmpty() const { return m_start == m_end; }
    QString text() const;
    void copy() const;

private:
    /// A view by its number, and a position in it.
    struct Place
    {
        qsizetype view = -1; ///< none
        int position = 0;

        auto operator<=>(const Place&) const = default;
    };

    void show(Place start, Place end);

    QList<SelectableView*> m_views;
    Place m_start; ///< where the user began, which may be below the end
    Place m_end;
    QPoint m_pointer;
    QTimer m_scrolling;
};
