/*
 * Shows the current month's usage: totals at the top, a chart by day, and a table by model. The
 * constructor builds the widgets once, and refresh() fills them again from the store, which is the
 * only source of the numbers. It runs whenever the window is shown and shortly after the store
 * changes while the window is visible. A month without requests shows a separate page instead of
 * the chart and table.
 */
#include "ai/usage/UsageDashboard.h"

#include "ai/ModelCatalog.h"
#include "ai/usage/UsageText.h"
#include "ui/DynamicBackgroundView.h"
#include "ui/Label.h"
#include "ui/SegmentedControl.h"
#include "ui/SymbolView.h"

#include <QHBoxLayout>
#include <QHeaderView>
#include <QStackedWidget>
#include <QTableWidget>

using namespace Qt::StringLiterals;

namespace {
constexpr int margin = Theme::step * 6;

QTableWidget* newTable()
{
    const QStringList titles = {qtTrId("usage.model"), qtTrId("usage.provider"), qtTrId("usage.requestsColumn"),
                                qtTrId("usage.tokens"), qtTrId("usage.cost")};
    auto* table = new QTableWidget(0, int(titles.size()));
    table->setHorizontalHeaderLabels(titles);
    table->verticalHeader()->hide();
    table->setShowGrid(false);
    table->setWordWrap(false);
    table->setEditTriggers(QAbstractItemView::NoEditTriggers);
    table->setSelectionMode(QAbstractItemView::NoSelection);
    table->setMinimumHeight(Theme::step * 30);
    QHeaderView* header = table->horizontalHeader();
    // The columns fit their contents, except that the model's name gets the remaining width.
    header->setSectionResizeMode(QHeaderView::ResizeToContents);
    header->setSectionResizeMode(0, QHeaderView::Stretch);
    header->setHighlightSections(false);
    // The columns from the third on contain numbers. Their titles are aligned like the cells in
    // showModels().
    for (int column = 2; column < titles.size(); ++column)
        table->horizontalHeaderItem(column)->setTextAlignment(Qt::AlignRight | Qt::AlignVCenter);
    return table;
}
} // namespace

UsageDashboard::UsageDashboard(UsageTrackingStore& store, QWidget* parent)
    : QWidget(parent), m_store(store), m_month(new Label({}, Theme::Text::heading)),
      m_cost(new Label({}, Theme::Text::title)), m_requests(new Label({}, Theme::Text::body, Label::Tone::secondary)),
      m_pages(new QStackedWidget),
      m_measure(new SegmentedControl({qtTrId("usage.cost"), qtTrId("usage.requestsColumn")})), m_chart(new UsageChart),
      m_models(newTable())
{
    setWindowTitle(qtTrId("usage.title"));

    auto* month = new QWidget;
    auto* rows = new QVBoxLayout(month);
    rows->setContentsMargins({});
    rows->setSpacing(Theme::step * 4);
    rows->addWidget(chartCard(), 2);
    rows->addWidget(m_models, 3);
    rows->addWidget(
        new Label(qtTrId("usage.prices").arg(QLocale().toString(ModelCatalog::pricesDate(), QLocale::LongFormat)),
                  Theme::Text::caption));
    // The order matters: refresh() selects page 0 for a month without requests, and page 1
    // otherwise.
    m_pages->addWidget(emptyPage());
    m_pages->addWidget(month);

    // The widgets were created without a parent. They get one when their layouts are attached to a
    // widget, and are then deleted together with this window.
    auto* column = new QVBoxLayout(this);
    column->setContentsMargins(margin, margin, margin, margin);
    column->setSpacing(Theme::step * 5);
    column->addLayout(header());
    column->addWidget(m_pages, 1);
    resize(Theme::step * 190, Theme::step * 170);

    // Combines changes in quick succession into one refresh, which reads the store once for each
    // day and more. The timer isn't restarted while it runs, so the numbers also keep up during
    // constant use.
    m_soon.setSingleShot(true);
    m_soon.setInterval(100);
    connect(&m_soon, &QTimer::timeout, this, &UsageDashboard::refresh);
    connect(&store, &UsageTrackingStore::changed, this, [this] {
        // A hidden window needs no updates, because showEvent() refreshes it anyway.
        if (isVisible() && !m_soon.isActive())
            m_soon.start();
    });
    // The index becomes a Measure directly, so the segments must be in the order of that enum:
    // cost, then requests.
    connect(m_measure, &QTabBar::currentChanged, m_chart,
            [this](int index) { m_chart->setMeasure(UsageChart::Measure(index)); });
    // currentChanged is also emitted when refresh() selects a segment. Only a click counts as the
    // user's choice, which refresh() then leaves alone.
    connect(m_measure, &QTabBar::tabBarClicked, this, [this] { m_hasChosenMeasure = true; });
}

QLayout* UsageDashboard::header()
{
    QFont large = m_cost->font();
    large.setPixelSize(Theme::step * 8);
    m_cost->setFont(large);
    m_month->setWordWrap(false);

    auto* sums = new QVBoxLayout;
    sums->setSpacing(0);
    sums->addWidget(m_cost);
    sums->addWidget(m_requests);
    auto* row = new QHBoxLayout;
    row->setSpacing(Theme::step * 2);
    row->addLayout(sums, 1);
    row->addWidget(m_month, 0, Qt::AlignTop);
    return row;
}

QWidget* UsageDashboard::chartCard()
{
    auto* card = new DynamicBackgroundView(Theme::Color::card);
    auto* column = new QVBoxLayout(card);
    column->setContentsMargins(Theme::step * 4, Theme::step * 4, Theme::step * 4, Theme::step * 3);
    column->setSpacing(Theme::step * 2);
    column->addWidget(m_measure, 0, Qt::AlignLeft);
    column->addWidget(m_chart, 1);
    return card;
}

QWidget* UsageDashboard::emptyPage()
{
    auto* page = new QWidget;
    auto* title = new Label(qtTrId("usage.empty"), Theme::Text::heading);
    auto* explanation = new Label(qtTrId("usage.emptyExplanation"), Theme::Text::body, Label::Tone::secondary);
    auto* column = new QVBoxLayout(page);
    column->setSpacing(Theme::step * 2);
    // With 2 parts of the free space above and 3 below, the content sits slightly above the
    // middle.
    column->addStretch(2);
    column->addWidget(new SymbolView(Symbol::chart, 48, Theme::Color::iconTint), 0, Qt::AlignHCenter);
    column->addSpacing(Theme::step * 2);
    for (Label* text : {title, explanation}) {
        text->setAlignment(Qt::AlignCenter);
        column->addWidget(text);
    }
    column->addStretch(3);
    return page;
}

void UsageDashboard::showEvent(QShowEvent* event)
{
    // Changes to the store were ignored while the window was hidden, so what it shows may be
    // outdated, or even from an earlier month.
    refresh();
    QWidget::showEvent(event);
}

void UsageDashboard::refresh()
{
    const QDate today = QDate::currentDate();
    const QDate first = QDate(today.year(), today.month(), 1);
    // In a February with 29 days, 28 days are added to the first, which gives the 29th. The range
    // includes the days still to come, so the chart has the same columns all month.
    const QDate last = first.addDays(first.daysInMonth() - 1);
    const UsageTotals total = m_store.total(first, last);

    m_month->setText(QLocale().toString(first, u"MMMM yyyy"_s));
    m_cost->setText(UsageText::cost(total));
    m_requests->setText(
        qtTrId("usage.summary").arg(qtTrId("usage.requests", int(total.requests)), UsageText::count(total.tokens)));
    // The comparison gives 0 or 1, which is the index of the page.
    m_pages->setCurrentIndex(total.requests > 0);
    // With only free models, every bar for the cost would be empty, so requests are shown until
    // something has a cost. Selecting another segment also switches the chart, through
    // currentChanged.
    if (!m_hasChosenMeasure)
        m_measure->setCurrentIndex(int(total.costUSD > 0 ? UsageChart::Measure::cost : UsageChart::Measure::requests));

    // Days without usage are added too, because the chart finds the date of an entry from its
    // position.
    QList<UsageTotals> days;
    for (QDate day = first; day <= last; day = day.addDays(1))
        days.append(m_store.total(day, day));
    m_chart->setDays(first, days);
    showModels(m_store.byModel(first, last));
}

void UsageDashboard::showModels(const QList<ModelUsage>& models)
{
    // Rows that are no longer needed are removed together with their items.
    m_models->setRowCount(int(models.size()));
    for (int row = 0; row < models.size(); ++row) {
        const ModelUsage& model = models[row];
        // The order must match the titles in newTable().
        const QStringList texts = {model.modelName, model.providerName, QLocale().toString(model.requests),
                                   UsageText::count(model.tokens),
                                   model.isLocal ? qtTrId("usage.free") : UsageText::cost(model)};
        for (int column = 0; column < texts.size(); ++column) {
            auto* item = new QTableWidgetItem(texts[column]);
            item->setTextAlignment((column < 2 ? Qt::AlignLeft : Qt::AlignRight) | Qt::AlignVCenter);
            // Only the model's column can be narrower than its text, so only it needs the full
            // name as a tooltip.
            item->setToolTip(column == 0 ? model.modelName : QString());
            // The table owns the item and deletes the one that was in this cell before, so
            // repeated refreshes don't pile up items.
            m_models->setItem(row, column, item);
        }
    }
}
