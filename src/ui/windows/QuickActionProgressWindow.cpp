/*
 * Shows progress in a small frameless popup that sizes itself around its texts. The constructor
 * builds the column of parts once, and each `showMessage` then refills both labels, recomputes the
 * window's height and shows the window if it's hidden. A window that is already visible stays
 * where it is, even if the mouse has moved to another monitor. While the session is locked, a
 * hidden window gets its new texts and size but stays hidden until a later call.
 */
#include "ui/windows/QuickActionProgressWindow.h"

#include "platform/SessionLock.h"
#include "ui/controls/Button.h"
#include "ui/labels/Label.h"
#include "ui/labels/Spinner.h"
#include "ui/windows/Placement.h"

#include <QVBoxLayout>

namespace {
constexpr int windowWidth = 300;
constexpr int textWidth = 240;
constexpr int maxLines = 3;

// Fixes the label's size from its wrapped text. With a line spacing of 16, two lines take about 32
// pixels, and five are cut to 3 * 16 = 48. An empty text hides the label.
void showText(Label& label, const QString& text)
{
    label.setText(text);
    const QFontMetrics metrics = label.fontMetrics();
    const int height = metrics.boundingRect(0, 0, textWidth, 0, Qt::TextWordWrap, text).height();
    label.setFixedSize(textWidth, qMin(height, maxLines * metrics.lineSpacing()));
    label.setVisible(!text.isEmpty());
}
} // namespace

QuickActionProgressWindow::QuickActionProgressWindow()
    : DynamicBackgroundView(Theme::Color::popup, Theme::step * 4), m_status(new Label),
      m_reason(new Label({}, Theme::Text::caption))
{
    // Bypass the window manager, because it would put this window below a full-screen one.
    setWindowFlags(Qt::Tool | Qt::FramelessWindowHint | Qt::WindowStaysOnTopHint | Qt::WindowDoesNotAcceptFocus |
                   Qt::BypassWindowManagerHint);
    setAttribute(Qt::WA_ShowWithoutActivating);
    for (Label* label : {m_status, m_reason})
        label->setAlignment(Qt::AlignHCenter | Qt::AlignTop);
    auto* cancel = new Button(qtTrId("common.cancel"));
    cancel->setFocusPolicy(Qt::NoFocus);
    connect(cancel, &Button::clicked, this, &QuickActionProgressWindow::cancelPressed);

    auto* column = new QVBoxLayout(this);
    column->setContentsMargins(0, Theme::step * 5, 0, Theme::step * 4);
    column->setSpacing(Theme::step * 3);
    for (QWidget* part : std::initializer_list<QWidget*>{new Spinner(24), m_status, m_reason, cancel})
        column->addWidget(part, 0, Qt::AlignHCenter);
}

void QuickActionProgressWindow::showMessage(const QString& message, const QString& reasonToWait)
{
    showText(*m_status, message);
    showText(*m_reason, reasonToWait);
    // Lets the layout take in the new label sizes at once, because the next line reads its height.
    layout()->activate();
    setFixedSize(windowWidth, layout()->totalSizeHint().height());
    if (isVisible() || SessionLock::shared().isLocked())
        return;
    move(availableGeometryAt(QCursor::pos()).center() - rect().center());
    show();
    raise();
}
