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
const QString setupGuide = u"https://ollama.com/download/linux"_s;
const QString getAModel = u"ollama pull llama3.2"_s;
} // namespace

OllamaOptions::OllamaOptions(Setting<QString>& model, Choose choose, QWidget* parent)
    : QWidget(parent), m_model(model), m_choose(choose), m_models(new QComboBox), m_status(new StatusLabel),
      m_explanation(new Label({}, Theme::Text::caption)), m_command(new Label(getAModel, Theme::Text::monospaced)),
      m_setupGuide(new Button(qtTrId("ollama.setupGuide")))
{
    auto* column = new QVBoxLayout(this);
    column->setContentsMargins({});
    column->setSpacing(Theme::step * 3);
    column->addWidget(
        SettingsPage::section(qtTrId("settings.provider.modelHeader"),
                              {new SettingsRow(Symbol::cube, qtTrId("settings.provider.model"), m_models),
                               new SettingsRow(Symbol::network, qtTrId("aiProviderSettings.status"), m_status)}));
    column->addWidget(m_explanation);
    column->addWidget(m_command);
    column->addWidget(m_setupGuide, 0, Qt::AlignLeading);
    m_models->setSizeAdjustPolicy(QComboBox::AdjustToContents);
    m_models->setMinimumWidth(Theme::step * 42);
    m_models->setMaximumWidth(Theme::step * 60);
    m_command->setTextInteractionFlags(Qt::TextSelectableByMouse);

    connect(m_models, &QComboBox::activated, this, [this] { m_choose(m_models->currentText()); });
    connect(m_setupGuide, &Button::clicked, this, [] { Desktop::shared().openAddress(QUrl(setupGuide)); });
    model.whenChanged(this, [this] { select(); });
}

bool OllamaOptions::isReady() const
{
    return m_models->currentIndex() >= 0;
}

void OllamaOptions::showEvent(QShowEvent* event)
{
    QWidget::showEvent(event);
    m_status->setStatus(qtTrId("ollama.checking"), Status::neutral);
    for (QWidget* help : std::initializer_list<QWidget*>{m_explanation, m_command, m_setupGuide})
        help->hide();
    m_hidden = {};
    start(refreshOllamaStatus(m_hidden.get_token()), "watching the Ollama server");
}

void OllamaOptions::hideEvent(QHideEvent* event)
{
    QWidget::hideEvent(event);
    m_hidden.request_stop();
}

Task<> OllamaOptions::refreshOllamaStatus(std::stop_token hidden)
{
    do {
        try {
            const QStringList models = co_await OllamaServer::textModels(Settings::shared().ollamaBaseURL(), hidden);
            if (!hidden.stop_requested())
                showModels(models);
        } catch (const AIServiceError& error) {
            if (!hidden.stop_requested())
                showFailure(error.message());
        }
    } while (co_await sleepFor(2s, hidden));
}

void OllamaOptions::showModels(const QStringList& models)
{
    const bool isEmpty = models.isEmpty();
    fill(models, isEmpty ? qtTrId("ollama.noModelsFound") : qtTrId("ollama.pickAModel"));
    m_status->setStatus(isEmpty ? qtTrId("ollama.noModels") : qtTrId("ollama.running"),
                        isEmpty ? Status::warning : Status::success);
    m_explanation->setText(qtTrId("ollama.getAModel"));
    for (QWidget* help : std::initializer_list<QWidget*>{m_explanation, m_command, m_setupGuide})
        help->setVisible(isEmpty);
    // Now it's certain that the chosen model isn't installed, so choose one that is.
    if (const QString own = OwnComputers::firstModel(models); !isReady() && !own.isEmpty())
        m_choose(own);
}

void OllamaOptions::showFailure(const QString& reason)
{
    fill({}, qtTrId("common.na"));
    m_status->setStatus(qtTrId("ollama.notRunning"), Status::danger);
    const bool isOnThisComputer = Settings::shared().otherOllamaHost().isEmpty();
    m_explanation->setText(isOnThisComputer ? reason + u"\n\n"_s + qtTrId("ollama.install") : reason);
    m_explanation->show();
    m_command->hide();
    m_setupGuide->setVisible(isOnThisComputer);
}

void OllamaOptions::fill(const QStringList& models, const QString& placeholder)
{
    QStringList shown;
    for (int i = 0; i < m_models->count(); ++i)
        shown << m_models->itemText(i);
    m_models->setPlaceholderText(placeholder);
    m_models->setEnabled(!models.isEmpty());
    if (shown == models)
        return; // the user may be choosing a model right now
    m_models->clear();
    m_models->addItems(models);
    select();
    Q_EMIT modelsChanged();
}

void OllamaOptions::select()
{
    int index = m_models->count() - 1;
    while (index >= 0 && !OllamaModelKnowledge::areSame(m_models->itemText(index), m_model()))
        --index;
    m_models->setCurrentIndex(index);
}
