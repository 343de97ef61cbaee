/*
 * Shows the switches, sources and status of the knowledge base, and passes the user's actions on
 * to the manager. Signals from the manager, the settings and the table lead back to
 * updateControls(), which works out all enabled states, the status text and its tone anew. The
 * view's own state is the latest indexing progress and whether a reindexing it started is still
 * running. The constructor builds the widgets before it connects them, because the first update
 * already uses them all.
 */
#include "panel/knowledge/RAGSettingsView.h"

#include "base/text/RelativeTime.h"
#include "config/Settings.h"
#include "knowledge/RAGManager.h"
#include "panel/knowledge/SourceChooser.h"
#include "panel/knowledge/SourceTable.h"
#include "panel/pages/SettingsPage.h"
#include "panel/rows/BoundRows.h"
#include "panel/rows/CloudNote.h"
#include "ui/controls/Button.h"
#include "ui/controls/IconButton.h"
#include "ui/settings/DynamicSectionHeader.h"
#include "ui/settings/OtherServerNote.h"

#include <QDir>
#include <QGraphicsOpacityEffect>
#include <QHBoxLayout>
#include <QPointer>

using namespace BoundRows;

RAGSettingsView::RAGSettingsView(RAGManager& manager)
    : m_manager(manager),
      m_privacyRow(switchRow(Symbol::privacy, qtTrId("rag.privacyMode"), Settings::shared().ragPrivacyMode)),
      m_sourceTable(new SourceTable), m_addButton(new IconButton(Symbol::add, qtTrId("common.add"))),
      m_removeButton(new IconButton(Symbol::remove, qtTrId("common.remove"))), m_reindexButton(new Button({})),
      m_statusLabel(new Label)
{
    auto* column = new QVBoxLayout(this);
    column->setSpacing(Theme::step * 5);
    column->addWidget(SettingsPage::card(
        {switchRow(Symbol::switches, qtTrId("rag.enable"), Settings::shared().ragEnabled), m_privacyRow}));
    column->addWidget(
        new CloudNote(Settings::shared().ragEnabled, Settings::shared().ragPrivacyMode, qtTrId("rag.privacyWarning")));
    column->addWidget(new OtherServerNote);
    column->addLayout(newSourcesSection());
    column->addWidget(new Label(qtTrId("rag.contextWarning"), Theme::Text::caption));

    connect(m_addButton, &IconButton::clicked, this, [this] { start(addSources(), "adding knowledge sources"); });
    connect(m_removeButton, &IconButton::clicked, this, &RAGSettingsView::removeSelected);
    connect(m_reindexButton, &Button::clicked, this, [this] { start(reindex(), "reindexing the knowledge base"); });
    connect(m_sourceTable, &SourceTable::itemSelectionChanged, this, &RAGSettingsView::updateControls);
    connect(&Settings::shared(), &Settings::ragSettingsChanged, this, &RAGSettingsView::updateControls);
    // Runs in addition to updateControls(), and for both directions of the switch.
    Settings::shared().ragEnabled.whenChanged(this, [this] { prepareKnowledgeBase(); });
    connectToManager();
}

QLayout* RAGSettingsView::newSourcesSection()
{
    // Half opacity makes the table look disabled while its rows can still be selected.
    // updateControls() turns the effect on when the knowledge base is off. The table takes
    // ownership of the effect.
    auto* dimmingEffect = new QGraphicsOpacityEffect;
    dimmingEffect->setOpacity(0.5);
    m_sourceTable->setGraphicsEffect(dimmingEffect);
    m_sourceTable->viewport()->setAutoFillBackground(false);           // or Qt would paint nothing behind it
    m_statusLabel->setTextInteractionFlags(Qt::TextSelectableByMouse); // it may contain a command to copy

    auto* buttons = new QHBoxLayout;
    buttons->setSpacing(Theme::step);
    buttons->addWidget(m_addButton);
    buttons->addWidget(m_removeButton);
    buttons->addStretch();
    buttons->addWidget(m_reindexButton);

    auto* section = new QVBoxLayout;
    section->setSpacing(Theme::step * 2);
    section->addWidget(new DynamicSectionHeader(qtTrId("rag.sources")));
    section->addWidget(m_sourceTable);
    section->addLayout(buttons);
    section->addWidget(m_statusLabel);
    return section;
}

void RAGSettingsView::connectToManager()
{
    // Refills the table as well, so it's used when the sources themselves may have changed. The
    // other signals need just the controls.
    const auto reload = [this] {
        m_sourceTable->setSources(m_manager.sources(), m_manager.memoryUse());
        updateControls();
    };
    const auto showProgress = [this](std::optional<IndexingProgress> progress) {
        m_progress = progress;
        updateControls();
    };
    connect(&m_manager, &RAGManager::changed, this, reload);
    connect(&m_manager, &RAGManager::changedSourcesIndexed, this, &RAGSettingsView::updateControls);
    connect(&m_manager, &RAGManager::ragIndexingProgress, this, showProgress);
    // Completion clears the progress, which lets the status return from the progress text to the
    // summary.
    connect(&m_manager, &RAGManager::ragIndexingComplete, this, [showProgress] { showProgress(std::nullopt); });
    // Shows what the manager already holds, before the load below has finished. The signals are
    // connected by then, so changes announced during the load reach the view.
    reload();
    start(m_manager.load(), "reading the knowledge index");
}

/// The user may have just installed a model.
void RAGSettingsView::showEvent(QShowEvent*)
{
    prepareKnowledgeBase();
}

void RAGSettingsView::prepareKnowledgeBase()
{
    // Called on each showing and each change of the switch, so the manager has to cope with
    // repeated calls.
    start(m_manager.prepare(), "preparing the knowledge base");
}

// Derives everything from the current state and keeps nothing from earlier calls, so it can be
// called after any change, in any order.
void RAGSettingsView::updateControls()
{
    const bool isOn = Settings::shared().ragEnabled();
    m_privacyRow->setEnabled(isOn);
    // The effect dims, so it's enabled exactly when the knowledge base is off.
    m_sourceTable->graphicsEffect()->setEnabled(!isOn);
    m_addButton->setEnabled(isOn);
    m_removeButton->setEnabled(isOn && !m_sourceTable->selectedItems().isEmpty());
    // Needs at least one source, and stays disabled while a run started here is going on, so a
    // second click can't start another.
    m_reindexButton->setEnabled(isOn && !m_manager.sources().isEmpty() && !m_isReindexing);
    m_reindexButton->setText(m_isReindexing ? qtTrId("rag.indexing") : qtTrId("rag.reindexAll"));

    // While the knowledge base is off, a missing model isn't mentioned and the normal status is
    // shown.
    const bool lacksModel = isOn && m_manager.lacksModel();
    // If Ollama is on another computer, it probably has a model, but can't be reached from here.
    const bool isUnreachable =
        !m_manager.connectionFailure().isEmpty() && !Settings::shared().otherOllamaHost().isEmpty();
    // Without a lack of a model, the status line is used. Otherwise, the connection failure is
    // shown if another host is set and a failure is known, and in the remaining cases the advice
    // about the missing model.
    m_statusLabel->setText(!lacksModel     ? statusLine()
                           : isUnreachable ? m_manager.connectionFailure()
                                           : qtTrId("rag.noModel"));
    // A lost index keeps the warning tone even while the text shows indexing progress.
    m_statusLabel->setTone(lacksModel || m_manager.hasLostIndex() ? Label::Tone::warning : Label::Tone::secondary);
    // The status may have another line now. Resize everything at once. Otherwise, the buttons would jump for a moment,
    // and the user's click could miss them.
    for (QWidget* each = this; each; each = each->parentWidget())
        QCoreApplication::sendPostedEvents(each, QEvent::LayoutRequest);
}

QString RAGSettingsView::statusLine() const
{
    // The order sets the priority: running progress hides a lost index, and a lost index hides the
    // note about missing sources. The summary appears when none of these apply.
    if (m_progress)
        return qtTrId("rag.indexingProgress").arg(m_progress->processedFiles).arg(m_progress->totalFiles);
    if (m_manager.hasLostIndex())
        return qtTrId("rag.indexLost");
    if (m_manager.sources().isEmpty())
        return qtTrId("rag.noSources");
    // Each count is translated with its number, so that the language's own plural form is picked,
    // and then put into the common sentence.
    const QString summary = qtTrId("rag.statusFormat")
                                .arg(qtTrId("rag.sourceCount", int(m_manager.sources().size())),
                                     qtTrId("rag.chunkCount", int(m_manager.totalChunkCount())));
    QStringList lines{summary};
    // This line is added just while some files are unread: 8 of 10 adds it, 10 of 10 doesn't.
    if (const IndexingProgress files = m_manager.filesRead(); files.processedFiles < files.totalFiles)
        lines << qtTrId("rag.filesRead").arg(files.processedFiles).arg(files.totalFiles);
    // Before the first check, the time is invalid and the line is left out.
    if (const QDateTime lastCheck = m_manager.lastCheck(); lastCheck.isValid())
        lines << qtTrId("rag.lastCheck")
                     .arg(relativeTime(lastCheck, QDateTime::currentDateTimeUtc(), RelativeTimeStyle::inSentence));
    return lines.join(u'\n');
}

Task<> RAGSettingsView::addSources()
{
    RAGManager& manager = m_manager; // the view may be gone after the `co_await`
    const QStringList paths = co_await chooseSources(this);
    // Each path gets its own task, and none waits for another. An empty list, as after a cancelled
    // dialog, starts nothing. Cleaning gives equal places equal spellings, so "docs/../notes/"
    // becomes "notes".
    for (const QString& path : paths)
        start(manager.addSource(QDir::cleanPath(path), QFileInfo(path).isDir()), "indexing a knowledge source");
}

void RAGSettingsView::removeSelected()
{
    // The table isn't changed here. It's refilled by the reload that is connected to the manager's
    // changed signal.
    for (const QUuid& id : m_sourceTable->selectedSources())
        m_manager.removeSource(id);
}

Task<> RAGSettingsView::reindex()
{
    const QPointer self = this;
    // Set before the co_await, so the button is disabled and relabelled before any indexing
    // begins.
    m_isReindexing = true;
    updateControls();
    co_await m_manager.reindexAll();
    // The view may be closed during a long run. The manager finishes without it, and the flag is
    // then gone along with the view.
    if (self) {
        m_isReindexing = false;
        updateControls();
    }
}
