/*
 * Shows the result of an asynchronous check below another widget, and starts that check each time
 * the widget is shown.
 */
#include "actions/setup/MissingNote.h"

#include "actions/ActionServices.h"

#include <QEvent>
#include <QPointer>

namespace {
Task<> fill(QPointer<Label> note, const ActionService* service)
{
    const std::optional<QString> problem = co_await service->findProblem(Settings::shared());
    // The wizard may have replaced the page during the wait. The pointer is null then, and there's
    // nothing left to update.
    if (!note)
        co_return;
    note->setText(problem.value_or(QString()));
    note->setVisible(problem.has_value());
}
} // namespace

MissingNote::MissingNote(const ActionService& service, QWidget* neighbor)
    : Label({}, Theme::Text::caption), m_service(service)
{
    hide();
    neighbor->installEventFilter(this);
}

bool MissingNote::eventFilter(QObject* neighbor, QEvent* event)
{
    if (event->type() == QEvent::Show)
        start(fill(this, &m_service), "checking what a service needs");
    return Label::eventFilter(neighbor, event);
}
