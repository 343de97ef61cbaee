/*
 * Lists the values of a pairing session behind a button that folds them in and out. The rows are
 * built once in the constructor from the session given, so a new session needs a new widget. Each
 * row shows a value shortened to two lines at most, beside a button that copies it in full. On
 * unfolding, the height is chosen from the room left on the screen, and a scroll view takes up the
 * rest.
 */
#include "panel/host/SessionDetailsDisclosure.h"

#include "ui/controls/Button.h"
#include "ui/controls/CopyButton.h"
#include "ui/labels/Label.h"
#include "ui/layout/ScrollView.h"
#include "ui/Symbol.h"

#include <QGridLayout>
#include <QScreen>

namespace {

/// People may have to type these values, so a token gets one line, and a fingerprint two. If a value is longer, its
/// middle is left out.
QString onTwoLines(const QString& value)
{
    constexpr qsizetype line = 36;
    if (value.size() <= line)
        return value;
    // With 64 characters, the lines have 36 and 28. With 100, the second line is the ellipsis and
    // the last 35, so 29 are left out. Exactly 72 still fit as two full lines.
    return value.first(line) + u'\n' + (value.size() > 2 * line ? u'…' + value.last(line - 1) : value.sliced(line));
}

QLayout* detailRow(const QString& label, const QString& value)
{
    auto* valueLabel = new Label(onTwoLines(value), Theme::Text::monospaced);
    valueLabel->setWordWrap(false);
    valueLabel->setTextInteractionFlags(Qt::TextSelectableByMouse);
    // Gets the whole value, not the label's text, which may contain a line break and an ellipsis.
    auto* copy = new CopyButton(value);
    copy->setAccessibleName(qtTrId("pairing.copyValue").arg(label));
    auto* row = new QGridLayout;
    row->setSpacing(0);
    row->addWidget(new Label(label, Theme::Text::caption), 0, 0);
    row->addWidget(valueLabel, 1, 0);
    // Spans both rows, so it sits beside the caption and the value together.
    row->addWidget(copy, 0, 1, 2, 1);
    row->setColumnStretch(0, 1);
    return row;
}

QWidget* newRows(const CompanionPairingSession& session)
{
    auto* rows = new QWidget;
    auto* column = new QVBoxLayout(rows);
    column->addLayout(detailRow(qtTrId("pairing.host"), session.host));
    column->addLayout(detailRow(qtTrId("pairing.port"), QString::number(session.port)));
    column->addLayout(detailRow(qtTrId("pairing.token"), session.token));
    column->addLayout(detailRow(qtTrId("pairing.certFingerprint"), session.withPrefix(session.certFingerprint)));
    column->addLayout(detailRow(qtTrId("pairing.keyFingerprint"), session.withPrefix(session.macPubkeyFingerprint)));
    // The same payload as in the code, as text. It's usually too long for two lines, so the copy
    // button is the way to get all of it.
    column->addLayout(detailRow(qtTrId("pairing.json"), QString::fromUtf8(session.qrPayload())));
    return rows;
}

} // namespace

SessionDetailsDisclosure::SessionDetailsDisclosure(const CompanionPairingSession& session)
{
    auto* toggle = new Button(qtTrId("pairing.showDetails"), Button::Kind::quiet);
    toggle->setIcon(icon(Symbol::forward));
    // Otherwise, Enter in the dialog could unfold the details.
    toggle->setAutoDefault(false);
    auto* details = new ScrollView;
    details->setWidget(newRows(session));

    auto* column = new QVBoxLayout(this);
    column->addWidget(toggle, 0, Qt::AlignHCenter);
    column->addWidget(details);
    details->hide();

    connect(toggle, &Button::clicked, this, [this, toggle, details] {
        // isHidden() tells whether the details themselves were hidden, whatever the state of their
        // parents.
        const bool wasHidden = details->isHidden();
        if (wasHidden) {
            // If the screen isn't high enough, the details scroll.
            const int availableHeight =
                screen()->availableGeometry().height() - window()->frameGeometry().height() - Theme::step * 4;
            // Takes the height of the content, but no more than the free height, which is measured
            // while the details are still folded. If 600 are needed and 400 are free, it's 400. On
            // a very low screen, the lower limit of 16 steps applies instead.
            details->setFixedHeight(
                std::min(details->widget()->sizeHint().height(), std::max(availableHeight, Theme::step * 16)));
        }
        details->setVisible(wasHidden);
        toggle->setIcon(icon(wasHidden ? Symbol::down : Symbol::forward));
    });
}
