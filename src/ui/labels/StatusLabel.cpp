#include "ui/labels/StatusLabel.h"

#include "ui/labels/Label.h"
#include "ui/style/Shapes.h"

#include <QHBoxLayout>
#include <QStyle>

namespace {

constexpr int dotSize = Theme::step * 2;

DynamicColor colorOf(StatusLabel::Status status)
{
    switch (status) {
    case StatusLabel::Status::neutral:
        return Theme::Color::disabledText;
    case StatusLabel::Status::success:
        return Theme::Color::success;
    case StatusLabel::Status::warning:
        return Theme::Color::warning;
    case StatusLabel::Status::danger:
        return Theme::Color::danger;
    }
    Q_UNREACHABLE();
}

} // namespace

StatusLabel::StatusLabel(const QString& text, Status status, QWidget* parent)
    : QWidget(parent), m_status(status), m_text(new Label(text))
{
    auto* row = new QHBoxLayout(this);
    row->setSpacing(0);
    row->addSpacing(dotSize + Theme::step * 2);
    row->addWidget(m_text);
}

void StatusLabel::setStatus(const QString& text, Status status)
{
    m_status = status;
    m_text->setText(text);
    update();
}

void StatusLabel::paintEvent(QPaintEvent*)
{
    // Place the dot next to the first line, even if there are several.
    const int textHeight = qMin(m_text->height(), m_text->heightForWidth(m_text->width()));
    const int top = m_text->y() + (m_text->height() - textHeight) / 2;
    const int middle = top + m_text->fontMetrics().height() / 2;
    const QRect dot(0, middle - dotSize / 2, dotSize, dotSize);
    QPainter painter(this);
    Shapes::box(painter, style()->visualRect(layoutDirection(), rect(), dot), dotSize / 2.0, colorOf(m_status));
}
