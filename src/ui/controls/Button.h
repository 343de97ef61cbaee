#pragma once

#include <QPushButton>

/// A push button that says how much it matters. A view has one primary button at most. A double click is one click: the
/// second half would hit whatever the first has brought under the pointer. Only a button that turns pages counts each.
class Button : public QPushButton
{
    Q_OBJECT

public:
    enum class Kind {
        secondary,
        primary,
        destructive, ///< loses something that can't be brought back
        quiet,       ///< text alone, until the pointer is there
        tool,        ///< a symbol, maybe with a small word beside it
    };

    explicit Button(const QString& text, Kind kind = Kind::secondary, QWidget* parent = nullptr);

    Kind kind() const { return m_kind; }
    void setKind(Kind kind);
    void setTurnsPages() { m_turnsPages = true; }

protected:
    void keyPressEvent(QKeyEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;

private:
    Kind m_kind;
    bool m_turnsPages = false;
};
