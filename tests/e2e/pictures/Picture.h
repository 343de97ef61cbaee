#pragma once

#include <QImage>
#include <QPoint>

/// A picture for the docs: windows as they look on the screen, and nothing around them.
class Picture
{
public:
    /// Puts the window whose title begins like this, or Quorin's only one, on top of those before it. Waits a moment for
    /// anything that moves in it.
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
