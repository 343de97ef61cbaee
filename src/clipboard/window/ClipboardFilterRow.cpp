#include "clipboard/window/ClipboardFilterRow.h"

#include "clipboard/ClipboardResults.h"
#include "ui/controls/SegmentedControl.h"
#include "ui/labels/Spinner.h"

#include <QCheckBox>
#include <QHBoxLayout>
#include <QMouseEvent>

namespace {
struct Segment
{
    const char* title;
    std::optional<ClipboardContentType> type;
};

constexpr Segment segments[] = {
    {QT_TRID_NOOP("clipboardSettings.filterAll"), std::nullopt},
    {QT_TRID_NOOP("clipboardSettings.filterText"), ClipboardContentType::text},
    {QT_TRID_NOOP("clipboardSettings.filterCode"), ClipboardContentType::code},
    {QT_TRID_NOOP("clipboardSettings.filterURLs"), ClipboardContentType::url},
};
} // namespace

ClipboardFilterRow::ClipboardFilterRow(ClipboardResults& results, QWidget* parent)
    : QWidget(parent), m_typeControl(new SegmentedControl({})),
      m_aiSearchBox(new QCheckBox(qtTrId("clipboardHistory.aiSearch")))
{
    for (const Segment& segment : segments)
        m_typeControl->addTab(qtTrId(segment.title));
    m_typeControl->installEventFilter(this);
    // Clicking must not take the keyboard focus from the search field.
    m_typeControl->setFocusPolicy(Qt::TabFocus);
    m_aiSearchBox->setFocusPolicy(Qt::TabFocus);
    auto* ranking = new Spinner;

    auto* row = new QHBoxLayout(this);
    row->addWidget(m_typeControl);
    row->addStretch();
    row->addWidget(ranking);
    row->addWidget(m_aiSearchBox);

    connect(m_typeControl, &SegmentedControl::currentChanged, this, &ClipboardFilterRow::changed);
    connect(m_aiSearchBox, &QCheckBox::toggled, this, [this, &results](bool isOn) {
        if (isOn)
            Q_EMIT changed();
        else
            results.cancelRanking();
    });
    connect(&results, &ClipboardResults::changed, ranking,
            [ranking, &results] { ranking->setVisible(results.isRanking()); });
}

std::optional<ClipboardContentType> ClipboardFilterRow::type() const
{
    return segments[m_typeControl->currentIndex()].type;
}

bool ClipboardFilterRow::isAISearchEnabled() const
{
    return m_aiSearchBox->isChecked();
}

void ClipboardFilterRow::reset()
{
    m_typeControl->setCurrentIndex(0);
    m_aiSearchBox->setChecked(false);
}

bool ClipboardFilterRow::eventFilter(QObject*, QEvent* event)
{
    // Clicking the selected type deselects it.
    if (event->type() != QEvent::MouseButtonPress ||
        m_typeControl->tabAt(static_cast<QMouseEvent*>(event)->pos()) != m_typeControl->currentIndex())
        return false;
    m_typeControl->setCurrentIndex(0);
    return true;
}
