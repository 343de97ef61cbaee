#pragma once

#include <QPushButton>

/// A push button that says how much it matters. A view has one primary button at most.
class Button : public QPushButton
{
    Q_OBJECT

public:
    enum class Kind {
        secondary,
        primary,
        destructive, ///< loses something that can't be brought back
        quiet,       ///< text alone, until the pointer is there
    };

    explicit Button(const QString& text, Kind kind = Kind::secondary, QWidget* parent = nullptr);

    Kind kind() const { return m_kind; }
    void setKind(Kind kind);

protected:
    void keyPressEvent(QKeyEvent* event) override;

private:
    Kind m_kind;
};
