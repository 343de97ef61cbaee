/*
 * Shows one page about the current month in a window: the total cost, a chart with one value per
 * day and a table with one row per model. The constructor builds the widgets once, and `refresh`
 * fills them all from the store, so the figures come from the same place each time. It runs when
 * the window is shown, when a new day begins, and shortly after the store reports a change while
 * the window is visible. The stacked widget switches between an explanation for a month without
 * requests and the page with the figures.
 */
#include "ai/usage/UsageDashboardWindowController.h"

#include "ai/models/ModelCatalog.h"
#include "ai/usage/UsageText.h"
#include "ui/DynamicBackgroundView.h"
#include "ui/labels/EmptyStateView.h"
#include "ui/labels/Label.h"

#include <QHeaderView>
#include <QStackedWidget>
#include <QTableWidget>
#include <QVBoxLayout>

using namespace Qt::StringLiterals;

namespace {
constexpr int margin = Theme::step * 6;
const QString monthFormat = u"MMMM yyyy"_s;

QTableWidget* newTable()
{
    const QStringList titles = {qtTrId("usage.model"), qtTrId("usage.provider"), qtTrId("usage.requestsColumn"),
                                qtTrId("usage.tokens"), qtTrId("usage.cost")};
    auto* table = new QTableWidget(0, int(titles.size()));
    table->setTabKeyNavigation(false); // otherwise, the Tab key would never leave the table
    table->setAccessibleName(qtTrId("usage.models"));
    table->setHorizontalHeaderLabels(titles);
    table->verticalHeader()->hide();
    table->setShowGrid(false);
    table->setWordWrap(false);
    table->setEditTriggers(QAbstractItemView::NoEditTriggers);
    table->setSelectionMode(QAbstractItemView::NoSelection);
    // The table is only as high as its rows, so that the chart gets the remaining space.
    table->setSizeAdjustPolicy(QAbstractItemView::AdjustToContents);
    table->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Maximum);
    QHeaderView* header = table->horizontalHeader();
    // Columns fit their contents, except the model name, which takes the width that is left and is
    // cut off first when space is short.
    header->setSectionResizeMode(QHeaderView::ResizeToContents);
    header->setSectionResizeMode(0, QHeaderView::Stretch);
    header->setHighlightSections(false);
    // Columns 2 to 4 hold numbers. Their titles are aligned to the right like the cells that
    // `showModels` creates.
    for (int column = 2; column < titles.size(); ++column)
        table->horizontalHeaderItem(column)->setTextAlignment(Qt::AlignRight | Qt::AlignVCenter);
    return table;
}
} // namespace

UsageDashboardWindowController& UsageDashboardWindowController::shared()
{
    // Created on first use and never deleted, so references to it stay valid until the process
    // ends.
    static auto* const instance = new UsageDashboardWindowController(UsageTrackingStore::shared());
    return *instance;
}

UsageDashboardWindowController::UsageDashboardWindowController(UsageTrackingStore& store)
    : WindowController(u"usage"_s, {Theme::step * 190, Theme::step * 150}), m_store(store),
      m_costLabel(new Label({}, Theme::Text::title)),
      m_summaryLabel(new Label({}, Theme::Text::body, Label::Tone::secondary)), m_pages(new QStackedWidget),
      m_measureSwitch(new EnumSegments<UsageChart::Measure>), m_chart(new UsageChart), m_modelTable(newTable())
{
    setWindowTitle(qtTrId("usage.title"));
    // The order matters: `refresh` selects page 0 for an empty month and page 1 for the figures.
    m_pages->addWidget(new EmptyStateView(Symbol::chart, qtTrId("usage.empty"), qtTrId("usage.emptyExplanation")));
    m_pages->addWidget(monthPage());
    auto* column = new QVBoxLayout(this);
    column->setContentsMargins(margin, margin, margin, margin);
    column->addWidget(m_pages);
    setMinimumSize(Theme::step * 160, Theme::step * 120);

    // Groups bursts of changes. A change that arrives while the timer is running doesn't restart
    // it, so steady requests can't keep postponing the refresh.
    m_refreshTimer.setInterval(100);
    connect(&m_refreshTimer, &QTimer::timeout, this, &UsageDashboardWindowController::refresh);
    connect(&store, &UsageTrackingStore::changed, this, [this] {
        if (isVisible() && !m_refreshTimer.isActive())
            m_refreshTimer.start();
    });
    // The values are added before the signal is connected, because a QTabBar already emits
    // `currentChanged` when it gets its first tab.
    m_measureSwitch->addValue(UsageChart::Measure::cost, qtTrId("usage.cost"));
    m_measureSwitch->addValue(UsageChart::Measure::requests, qtTrId("usage.requestsColumn"));
    connect(m_measureSwitch, &QTabBar::currentChanged, m_chart,
            [this] { m_chart->setMeasure(m_measureSwitch->value()); });
}

// Arranges the widgets that the constructor has already created. The layouts give them their
// parents, so this must be called only once.
QWidget* UsageDashboardWindowController::monthPage()
{
    QFont large = m_costLabel->font();
    large.setPixelSize(Theme::step * 8);
    m_costLabel->setFont(large);
    const QString pricesMonth = QLocale().toString(ModelCatalog::pricesDate(), monthFormat);

    auto* page = new QWidget;
    auto* column = new QVBoxLayout(page);
    column->setSpacing(0);
    column->addWidget(m_costLabel);
    column->addWidget(m_summaryLabel);
    column->addSpacing(Theme::step * 5);
    // Only the chart's card stretches, so a taller window makes the chart taller and leaves the
    // table at the height of its rows.
    column->addWidget(chartCard(), 1);
    column->addSpacing(Theme::step * 4);
    column->addWidget(m_modelTable);
    column->addSpacing(Theme::step * 3);
    column->addWidget(new Label(qtTrId("usage.prices").arg(pricesMonth), Theme::Text::caption));
    return page;
}

QWidget* UsageDashboardWindowController::chartCard()
{
    auto* card = new DynamicBackgroundView(Theme::Color::card);
    auto* column = new QVBoxLayout(card);
    column->setContentsMargins(Theme::step * 4, Theme::step * 4, Theme::step * 4, Theme::step * 3);
    column->addWidget(m_measureSwitch, 0, Qt::AlignLeft);
    column->addWidget(m_chart, 1);
    return card;
}

void UsageDashboardWindowController::showEvent(QShowEvent* event)
{
    // Changes are ignored while the window is hidden, so the figures may be outdated by now.
    refresh();
    WindowController::showEvent(event);
}

void UsageDashboardWindowController::updateTimes(bool isNewDay)
{
    // Yesterday's figures still hold on most days, but a new day can also start a new month, which
    // changes the period and the heading.
    if (isNewDay)
        refresh();
}

void UsageDashboardWindowController::refresh()
{
    const QDate today = QDate::currentDate();
    const QDate first = QDate(today.year(), today.month(), 1);
    // The last day is included. In a month of 30 days, this adds 29 days to the 1st and gives the
    // 30th.
    const QDate last = first.addDays(first.daysInMonth() - 1);
    const UsageTotals total = m_store.total(first, last);

    m_costLabel->setText(UsageText::cost(total));
    m_summaryLabel->setText(qtTrId("usage.summary")
                                .arg(QLocale().toString(first, monthFormat),
                                     qtTrId("usage.requests", int(total.requests)), UsageText::count(total.tokens)));
    const bool isEmpty = total.requests == 0;
    // When the chart first appears, choose a measure that has bars, even if nothing costs anything.
    if (m_pages->currentIndex() == 0 && !isEmpty)
        m_measureSwitch->setValue(total.costUSD > 0 ? UsageChart::Measure::cost : UsageChart::Measure::requests);
    // Must come after the check above, which uses the old page to tell whether the chart is only
    // now appearing. Later refreshes therefore keep the measure that the user chose.
    m_pages->setCurrentIndex(isEmpty ? 0 : 1);

    // The chart gets an entry for each day of the month, even for days without requests or still
    // to come, so entry 0 is the 1st and entry 9 is the 10th.
    QList<UsageTotals> days;
    for (QDate day = first; day <= last; day = day.addDays(1))
        days.append(m_store.total(day, day));
    m_chart->setDays(first, days);
    showModels(m_store.byModel(first, last));
}

void UsageDashboardWindowController::showModels(const QList<ModelUsage>& models)
{
    // Removes surplus rows if there are fewer models than before. In the rows that remain,
    // `setItem` deletes the old item and takes ownership of the new one.
    m_modelTable->setRowCount(int(models.size()));
    for (int row = 0; row < models.size(); ++row) {
        const ModelUsage& model = models[row];
        const QStringList texts = {model.modelName, model.providerName, QLocale().toString(model.requests),
                                   UsageText::count(model.tokens),
                                   model.isLocal ? qtTrId("usage.free") : UsageText::cost(model)};
        for (int column = 0; column < texts.size(); ++column) {
            auto* item = new QTableWidgetItem(texts[column]);
            item->setTextAlignment((column < 2 ? Qt::AlignLeft : Qt::AlignRight) | Qt::AlignVCenter);
            // Only the name's column can be narrower than its text, so only that one needs the
            // full text in a tooltip.
            item->setToolTip(column == 0 ? model.modelName : QString());
            m_modelTable->setItem(row, column, item);
        }
    }
}
