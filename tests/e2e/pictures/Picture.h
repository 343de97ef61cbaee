#pragma once

#include <QImage>
#include <QPoint>

/// A picture for the docs. It shows windows as they look on the screen, and nothing around them.
class Picture
{
public:
    /// Adds the window whose title begins with this text, on top of the others. If it's empty, it's Quorin's only
    /// window. First waits until nothing in the window moves anymore.
    Picture& add(const QString& title);
    /// Saves the picture in the folder that `scripts/pictures` has chosen.
    void save(const QString& name) const;

private:
    struct Layer
    {
        QPoint place;
        QImage image;
    };
    QList<Layer> m_layers;
};
