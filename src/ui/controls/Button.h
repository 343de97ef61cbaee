#pragma once

#include <QPushButton>

/// A push button. Its kind says how important it is; each view has one primary button at most. A double-click counts as
/// one click, because the second click would hit whatever the first one opened.
class Button : public QPushButton
{
    Q_OBJECT

public:
    enum class Kind {
        secondary,
        primary,
        destructive, ///< deletes something for good
        quiet,       ///< looks like text until the pointer is over it
        tool,        ///< a symbol, perhaps with a short word next to it
    };

    explicit Button(const QString& text, Kind kind = Kind::secondary, QWidget* parent = nullptr);

    Kind kind() const { return m_kind; }
    void setKind(Kind kind);
    /// Counts a double-click as two clicks, for buttons that turn pages.
    void acceptDoubleClicks() { m_acceptsDoubleClicks = true; }

protected:
    void keyPressEvent(QKeyEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;

private:
    Kind m_kind;
    bool m_acceptsDoubleClicks = false;
};
