/*
 * Lets the user choose among the models on an Ollama server and shows whether the server answers.
 * Polling runs while the widget is visible: showEvent() starts it, hideEvent() stops it, and each
 * round ends in showModels() or showFailure(). Both fill the box through fillModelBox(), which
 * selects the stored model and emits modelsChanged if the list is different. A choice goes through
 * m_chooseModel to the setting, and its change selects the model in the box.
 */
#include "panel/provider/OllamaOptions.h"

#include "ai/AIServiceError.h"
#include "ai/backends/ollama/OllamaServer.h"
#include "ai/models/OllamaModelKnowledge.h"
#include "ai/models/OwnComputers.h"
#include "config/Settings.h"
#include "panel/pages/SettingsPage.h"
#include "platform/Desktop.h"
#include "ui/controls/Button.h"
#include "ui/labels/Label.h"
#include "ui/labels/StatusLabel.h"
#include "ui/settings/SettingsRow.h"

#include <QComboBox>
#include <QVBoxLayout>

using namespace Qt::StringLiterals;
using Status = StatusLabel::Status;

namespace {
const QString setupGuideURL = u"https://ollama.com/download/linux"_s;
const QString pullCommand = u"ollama pull llama3.2"_s;
} // namespace

OllamaOptions::OllamaOptions(Setting<QString>& model, ChooseModel chooseModel, QWidget* parent)
    : QWidget(parent), m_model(model), m_chooseModel(chooseModel), m_modelBox(new QComboBox), m_status(new StatusLabel),
      m_explanation(new Label({}, Theme::Text::caption)),
      m_pullCommand(new Label(pullCommand, Theme::Text::monospaced)),
      m_setupGuide(new Button(qtTrId("ollama.setupGuide")))
{
    auto* column = new QVBoxLayout(this);
    column->setSpacing(Theme::step * 3);
    column->addWidget(
        SettingsPage::section(qtTrId("settings.provider.modelHeader"),
                              {new SettingsRow(Symbol::cube, qtTrId("settings.provider.model"), m_modelBox),
                               new SettingsRow(Symbol::network, qtTrId("aiProviderSettings.status"), m_status)}));
    column->addWidget(m_explanation);
    column->addWidget(m_pullCommand);
    column->addWidget(m_setupGuide, 0, Qt::AlignLeading);
    m_modelBox->setSizeAdjustPolicy(QComboBox::AdjustToContents);
    m_modelBox->setMinimumWidth(Theme::step * 42);
    m_modelBox->setMaximumWidth(Theme::step * 60);
    // Lets the user copy the command into a terminal.
    m_pullCommand->setTextInteractionFlags(Qt::TextSelectableByMouse);

    // Only a choice by the user emits activated, so selecting the stored model in code doesn't
    // save it again.
    connect(m_modelBox, &QComboBox::activated, this, [this] { m_chooseModel(m_modelBox->currentText()); });
    connect(m_setupGuide, &Button::clicked, this, [] { Desktop::shared().openAddress(QUrl(setupGuideURL)); });
    model.whenChanged(this, [this] { selectChosenModel(); });
}

bool OllamaOptions::isReady() const
{
    // selectChosenModel() leaves the index at -1 if the stored model isn't in the list, so a valid
    // index means that the server has it. Before the first answer the box is empty, and the result
    // is false.
    return m_modelBox->currentIndex() >= 0;
}

void OllamaOptions::showEvent(QShowEvent* event)
{
    QWidget::showEvent(event);
    m_status->setStatus(qtTrId("ollama.checking"), Status::neutral);
    for (QWidget* help : std::initializer_list<QWidget*>{m_explanation, m_pullCommand, m_setupGuide})
        help->hide();
    // A stop source can't be reset once a stop was requested, so each time the widget is shown,
    // polling needs a new one.
    m_polling = {};
    start(refreshOllamaStatus(m_polling.get_token()), "watching the Ollama server");
}

void OllamaOptions::hideEvent(QHideEvent* event)
{
    QWidget::hideEvent(event);
    m_polling.request_stop();
}

Task<> OllamaOptions::refreshOllamaStatus(std::stop_token stop)
{
    do {
        try {
            // The address is read in each round, so a changed one is used from the next round on.
            const QStringList models = co_await OllamaServer::textModels(Settings::shared().ollamaBaseURL(), stop);
            // The widget may have been hidden while the request was running. Its answer is then
            // outdated and must not change what is shown.
            if (!stop.stop_requested())
                showModels(models);
        } catch (const AIServiceError& error) {
            if (!stop.stop_requested())
                showFailure(error.message());
        }
    } while (co_await sleepFor(2s, stop));
}

void OllamaOptions::showModels(const QStringList& models)
{
    const bool isEmpty = models.isEmpty();
    // Comes first, because isReady() below depends on the new list and its selection.
    fillModelBox(models, isEmpty ? qtTrId("ollama.noModelsFound") : qtTrId("ollama.pickAModel"));
    m_status->setStatus(isEmpty ? qtTrId("ollama.noModels") : qtTrId("ollama.running"),
                        isEmpty ? Status::warning : Status::success);
    m_explanation->setText(qtTrId("ollama.getAModel"));
    for (QWidget* help : std::initializer_list<QWidget*>{m_explanation, m_pullCommand, m_setupGuide})
        help->setVisible(isEmpty);
    // Now it's certain that the chosen model isn't installed, so choose one that is.
    if (const QString installedModel = OwnComputers::firstModel(models); !isReady() && !installedModel.isEmpty())
        m_chooseModel(installedModel);
}

void OllamaOptions::showFailure(const QString& reason)
{
    // Empties the box, so isReady() is false while the server doesn't answer. The stored model is
    // left alone, because a failure says nothing about which models are installed.
    fillModelBox({}, qtTrId("common.na"));
    m_status->setStatus(qtTrId("ollama.notRunning"), Status::danger);
    // The advice to install Ollama and the setup guide only help if the server should run on this
    // computer. For another host, only the reason is shown.
    const bool isOnThisComputer = Settings::shared().otherOllamaHost().isEmpty();
    m_explanation->setText(isOnThisComputer ? reason + u"\n\n"_s + qtTrId("ollama.install") : reason);
    m_explanation->show();
    m_pullCommand->hide();
    m_setupGuide->setVisible(isOnThisComputer);
}

void OllamaOptions::fillModelBox(const QStringList& models, const QString& placeholder)
{
    QStringList currentModels;
    for (int i = 0; i < m_modelBox->count(); ++i)
        currentModels << m_modelBox->itemText(i);
    // Set before the early return, because the reason for an empty list can change while the list
    // stays empty, for example when a server without models starts to answer.
    m_modelBox->setPlaceholderText(placeholder);
    m_modelBox->setEnabled(!models.isEmpty());
    if (currentModels == models)
        return; // the user may be choosing a model right now
    m_modelBox->clear();
    m_modelBox->addItems(models);
    selectChosenModel();
    // Emitted after the selection, so that a listener that asks isReady() gets the new answer.
    Q_EMIT modelsChanged();
}

// Searches from the end and stops at -1 if nothing matches. With three models and a match at 1,
// the index goes from 2 to 1 and stays there; with an empty box it starts at -1. At -1 the box
// shows its placeholder.
void OllamaOptions::selectChosenModel()
{
    int index = m_modelBox->count() - 1;
    while (index >= 0 && !OllamaModelKnowledge::areSame(m_modelBox->itemText(index), m_model()))
        --index;
    m_modelBox->setCurrentIndex(index);
}
