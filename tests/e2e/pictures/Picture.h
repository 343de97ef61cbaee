#pragma once

#include <QImage>
#include <QPoint>

/// A picture for the docs: windows as they look on the screen, and nothing around them.
class Picture
{
public:
    /// Adds the window whose title begins like this, on top of the others. Without a title, it's Quorin's only window.
    /// Waits a moment until nothing in it moves.
    Picture& add(const QString& title);
    /// In the folder that `scripts/pictures` has chosen.
    void save(const QString& name) const;

private:
    struct Layer
    {
        QPoint place;
        QImage image;
    };
    QList<Layer> m_layers;
};
