/*
 * Connects an editable list to a setting that stores its entries as one string, separated by
 * commas. Changes of the setting refill the list, and edits by the user are written back.
 */
#include "ui/settings/ApplicationListView.h"

#include "platform/ApplicationList.h"

namespace {
Task<std::optional<QString>> askForApplication(Alert question, QWidget* parent)
{
    const auto answer = co_await ask(question, parent);
    co_return answer ? std::optional(answer->text.trimmed()) : std::nullopt;
}
} // namespace

ApplicationListView::ApplicationListView(Setting<QString>& setting, const QString& placeholder, Alert question)
    : EditableListView(Symbol::excludedApplication, placeholder, 100)
{
    const auto show = [this, &setting] { setItems(ApplicationList::entries(setting())); };
    show();
    setting.whenChanged(this, show);
    question.choices = {qtTrId("common.add")};
    setAskForItem([this, question] { return askForApplication(question, this); });
    // setItems() doesn't emit this signal, so refilling the list can't write to the setting again.
    connect(this, &EditableListView::itemsChanged, this,
            [&setting](const QStringList& items) { setting.set(items.join(u',')); });
}
