/*
 * Shows the paired computer and lets the user choose its model, test the connection or unpair.
 * `setHost` is the entry point: it fills in the labels and leads to a new model list, either
 * directly or through `showEvent`. Listing and testing run as tasks with a stop source each. Every
 * new list stops the one before it, and a change of computer stops both. After an await, a task
 * has to check its stop token or a `QPointer` before it touches the view, which may be gone by
 * then.
 */
#include "remote/window/PairedHostView.h"

#include "ai/AIServiceFactory.h"
#include "ai/models/OwnComputers.h"
#include "base/EnumTable.h"
#include "config/Settings.h"
#include "remote/PairedHostStore.h"
#include "remote/RemoteQuorinMacService.h"
#include "ui/controls/Button.h"
#include "ui/controls/IconButton.h"
#include "ui/labels/Label.h"
#include "ui/labels/LongWords.h"
#include "ui/labels/Spinner.h"
#include "ui/labels/SymbolView.h"
#include "ui/settings/SettingsCard.h"
#include "ui/settings/SettingsRow.h"
#include "ui/windows/Alert.h"

#include <QComboBox>
#include <QPointer>
#include <QStandardItemModel>
#include <QVBoxLayout>

namespace {

Label* newErrorLine()
{
    return new Label({}, Theme::Text::caption, Label::Tone::danger);
}

void showError(Label* line, const QString& message)
{
    // Without extra places to break, a long address or name in the message could force the view to
    // become wider.
    line->setText(withBreaksInLongWords(message));
    line->setVisible(!message.isEmpty());
}

/// Says which model will answer after unpairing. Empty if the other computer isn't the selected provider.
Task<QString> modelAfterUnpairing()
{
    if (aiProviderFrom(Settings::shared().aiProvider()) != AIProvider::quorinRemote)
        co_return {};
    try {
        // The first fallback is the one named to the user. The text starts with a space because
        // `unpair` appends it to another sentence.
        if (const auto fallbackProviders = co_await AIServiceFactory::createFallbacks(AIProvider::quorinRemote);
            !fallbackProviders.empty())
            co_return u' ' +
                qtTrId("remote.unpair.standIn").arg(info(fallbackProviders.front()->provider()).displayName);
    } catch (const AIServiceError&) {
        co_return {}; // the keyring is locked, so unpairing will fail, too
    }
    co_return u' ' + qtTrId("remote.unpair.nobody");
}

} // namespace

PairedHostView::PairedHostView()
    : m_nameLabel(new Label), m_addressLabel(new Label({}, Theme::Text::monospaced, Label::Tone::secondary)),
      m_modelBox(new QComboBox), m_loadingSpinner(new Spinner),
      m_refreshButton(new IconButton(Symbol::refresh, qtTrId("remote.panel.refresh"))), m_modelError(newErrorLine()),
      m_testButton(new Button({})), m_testSpinner(new Spinner),
      m_testPassedIcon(new SymbolView(Symbol::success, 16, Theme::Color::success)), m_testError(newErrorLine())
{
    auto* card = new SettingsCard;
    card->addRow(newHeader());
    card->addRow(newModelRow());

    auto* column = new QVBoxLayout(this);
    column->setSpacing(Theme::step * 3);
    column->addWidget(card);
    column->addWidget(m_modelError);
    column->addLayout(newTestRow());
    column->addWidget(m_testError);
}

PairedHostView::~PairedHostView()
{
    // Both tasks hold a pointer to this view and check their token after waiting, so this keeps
    // them from using it later.
    m_listStop.request_stop();
    m_testStop.request_stop();
}

QWidget* PairedHostView::newHeader()
{
    auto* column = new QVBoxLayout;
    column->setSpacing(2);
    column->addWidget(m_nameLabel);
    column->addWidget(m_addressLabel);

    auto* header = new QWidget;
    auto* line = new QHBoxLayout(header);
    line->setContentsMargins(Theme::step * 4, Theme::step * 3, Theme::step * 4, Theme::step * 3);
    line->setSpacing(Theme::step * 3);
    line->addWidget(new SymbolView(Symbol::computer, 16, Theme::Color::success));
    line->addLayout(column, 1);
    return header;
}

QWidget* PairedHostView::newModelRow()
{
    m_modelBox->setAccessibleName(qtTrId("remote.panel.model"));
    m_modelBox->setFixedWidth(Theme::step * 54);
    // `textActivated` is sent for a choice by the user, not when code changes the index. Filling
    // the box in `showModels` therefore doesn't save a model.
    connect(m_modelBox, &QComboBox::textActivated, this,
            [this](const QString& model) { start(chooseModel(model), "choosing the remote computer's model"); });
    connect(m_refreshButton, &IconButton::clicked, this, &PairedHostView::reloadModels);

    auto* controls = new QWidget;
    auto* line = new QHBoxLayout(controls);
    // The spinner and the box take turns: `loadModels` shows one and hides the other.
    for (QWidget* control : std::initializer_list<QWidget*>{m_loadingSpinner, m_modelBox, m_refreshButton})
        line->addWidget(control);
    return new SettingsRow(Symbol::cube, qtTrId("remote.panel.model"), controls);
}

QLayout* PairedHostView::newTestRow()
{
    auto* leave = new Button(qtTrId("remote.panel.unpair"), Button::Kind::destructive);
    connect(leave, &Button::clicked, this, [this] { start(unpair(), "unpairing"); });
    // The token is fetched on each click, because `setHost` may have replaced the source since the
    // button was made.
    connect(m_testButton, &Button::clicked, this,
            [this] { start(runTest(m_testStop.get_token()), "testing the connection"); });

    auto* line = new QHBoxLayout;
    line->addWidget(m_testButton);
    line->addWidget(m_testSpinner);
    line->addWidget(m_testPassedIcon);
    line->addStretch();
    line->addWidget(leave);
    return line;
}

void PairedHostView::setHost(const std::optional<PairedHost>& host)
{
    // Compares the device, not the whole host. If only the model has changed, a running test goes
    // on and its result stays.
    if (!host || host->deviceId != m_host.deviceId) {
        // Puts a new source in place and stops the old one, so later tasks don't start with a
        // stopped token.
        std::exchange(m_listStop, {}).request_stop();
        std::exchange(m_testStop, {}).request_stop();
        showTest(TestStatus::idle);
    }
    m_host = host.value_or(PairedHost());
    m_nameLabel->setText(qtTrId("remote.pairedWith").arg(withBreaksInLongWords(m_host.hostName)));
    m_addressLabel->setText(withBreaksInLongWords(m_host.baseURL().authority()));
    // A hidden view isn't loaded here, because `setVisible` below leads to `showEvent`, which does
    // it. Loading in both places would send the request twice.
    if (host && isVisible())
        reloadModels();
    setVisible(host.has_value());
}

void PairedHostView::showEvent(QShowEvent*)
{
    reloadModels();
}

void PairedHostView::reloadModels()
{
    // Stops the earlier request, so that a late answer can't overwrite the newer list.
    std::exchange(m_listStop, {}).request_stop();
    start(loadModels(m_listStop.get_token()), "listing the remote computer's models");
}

Task<> PairedHostView::loadModels(std::stop_token stop)
{
    const auto setLoading = [this](bool isLoading) {
        m_loadingSpinner->setVisible(isLoading);
        m_modelBox->setVisible(!isLoading);
        m_refreshButton->setEnabled(!isLoading);
    };
    setLoading(true);
    showError(m_modelError, {});
    QStringList models;
    QString problem;
    try {
        models = co_await RemoteQuorinMacService::fetchModels(stop);
    } catch (const AIServiceError& error) {
        problem = qtTrId("remote.panel.listFailed").arg(error.message());
    }
    // Leaves the controls as they are, spinner included: a newer load may be using them, or the
    // view may be gone.
    if (stop.stop_requested())
        co_return;
    // If there's exactly one model and none has been chosen, it's chosen for the user, provided
    // that `firstModel` accepts it.
    if (m_host.model.isEmpty() && models.size() == 1 && !OwnComputers::firstModel(models).isEmpty()) {
        co_await chooseModel(models.first());
        if (stop.stop_requested())
            co_return; // choosing a model has already reloaded the list
    }
    // A failed list leaves `models` empty, which doesn't prove that the model is gone. The earlier
    // problem is therefore kept.
    if (problem.isEmpty() && !m_host.model.isEmpty() && !models.contains(m_host.model))
        problem = qtTrId("remote.panel.modelGone").arg(m_host.model);
    showModels(models);
    showError(m_modelError, problem);
    // `isHidden` tells whether the icon itself was hidden. `isVisible` would also be false while
    // the window around it isn't shown.
    if (!problem.isEmpty() && !m_testPassedIcon->isHidden())
        showTest(TestStatus::idle); // the earlier test passed, but now there's a problem
    setLoading(false);
}

void PairedHostView::showModels(const QStringList& models)
{
    m_modelBox->clear();
    // The placeholder appears when no item is selected. It names the chosen model even if the list
    // lacks it.
    m_modelBox->setPlaceholderText(m_host.model.isEmpty() ? qtTrId("remote.panel.pickAModel") : m_host.model);
    m_modelBox->addItems(models);
    if (models.isEmpty()) {
        m_modelBox->addItem(qtTrId("remote.panel.noModels"));
        // The note about missing models is an ordinary item, so it's disabled to keep it from
        // being chosen as a model. The cast relies on the model that a `QComboBox` creates by
        // default.
        qobject_cast<QStandardItemModel*>(m_modelBox->model())->item(0)->setEnabled(false);
    }
    // `indexOf` returns -1 for a model that isn't in the list, which clears the selection and
    // brings up the placeholder.
    m_modelBox->setCurrentIndex(int(models.indexOf(m_host.model)));
}

Task<> PairedHostView::chooseModel(QString model)
{
    // Saving can take longer than the view exists. The warning then gets a null parent instead of
    // a dangling one.
    const QPointer self = this;
    if (!co_await PairedHostStore::shared().updateModel(model))
        co_await warn(qtTrId("remote.panel.modelNotSaved"), qtTrId("remote.panel.unlockKeyring"), self);
}

Task<> PairedHostView::runTest(std::stop_token stop)
{
    showTest(TestStatus::running);
    // The service has its own copy of the host, so the test stays with one computer even if
    // `setHost` is called meanwhile.
    RemoteQuorinMacService service(m_host);
    const std::optional<AIServiceError> problem = co_await service.checkConnection(stop);
    // A stopped test shows nothing, because the view may be gone or may already show another
    // computer.
    if (!stop.stop_requested())
        showTest(problem ? TestStatus::failed : TestStatus::success, problem ? problem->message() : QString());
}

void PairedHostView::showTest(TestStatus status, const QString& problem)
{
    // The ids are only marked for translation here and looked up below, since a constant table
    // can't hold translated text.
    constexpr auto titles = enumTable<TestStatus, const char*>({
        {TestStatus::idle, QT_TRID_NOOP("remote.panel.test")},
        {TestStatus::running, QT_TRID_NOOP("remote.panel.testing")},
        {TestStatus::success, QT_TRID_NOOP("remote.panel.working")},
        {TestStatus::failed, QT_TRID_NOOP("remote.panel.tryAgain")},
    });
    m_testButton->setText(qtTrId(titles[int(status)]));
    m_testButton->setEnabled(status != TestStatus::running);
    m_testSpinner->setVisible(status == TestStatus::running);
    m_testPassedIcon->setVisible(status == TestStatus::success);
    // `problem` is empty for every status but `failed`, so each change of status also removes an
    // old error.
    showError(m_testError, problem);
}

Task<> PairedHostView::unpair()
{
    const QPointer self = this;
    // Finding the fallback can take a while, so it happens before the question is shown, and the
    // view is checked again afterwards.
    const QString answers = co_await modelAfterUnpairing();
    if (!self)
        co_return;
    const Alert question{.title = qtTrId("remote.unpair.title"),
                         .message = qtTrId("remote.unpair.message") + answers,
                         .choices = {qtTrId("remote.panel.unpair")},
                         .style = Alert::Style::destructive};
    // `revoke` runs only if the user agrees, and the warning only if it fails. The view can
    // disappear while the question is open, so the warning uses `self` instead of `this`.
    if (co_await ask(question, this) && !co_await PairedHostStore::shared().revoke())
        co_await warn(qtTrId("remote.unpair.failed"), qtTrId("remote.panel.unlockKeyring"), self);
}
