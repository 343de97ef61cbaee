#pragma once

#include "base/Task.h"
#include "ui/DynamicBackgroundView.h"
#include "ui/Symbol.h"

#include <optional>

class IconButton;
class QListWidget;
class QStackedWidget;

/// A list of strings that the user can edit.
class EditableListView : public DynamicBackgroundView
{
    Q_OBJECT

public:
    using AskForItem = std::function<Task<std::optional<QString>>()>;

    EditableListView(Symbol icon, const QString& placeholder, int listHeight);

    /// Called when the user clicks the add button. If it returns nothing, an empty string, or one that is already in
    /// the list, nothing is added.
    void setAskForItem(AskForItem ask);

    void setItems(const QStringList& items);
    QStringList items() const;

Q_SIGNALS:
    /// The user added or removed something.
    void itemsChanged(const QStringList& items);

protected:
    void paintEvent(QPaintEvent* event) override;

private:
    Task<> addItem();
    void removeSelected();
    void updateControls();

    Symbol m_icon;
    AskForItem m_askForItem;
    QListWidget* m_list;
    QStackedWidget* m_pages;
    IconButton* m_removeButton;
};
