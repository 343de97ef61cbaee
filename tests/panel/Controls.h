#pragma once

#include <QApplication>
#include <QComboBox>
#include <QLabel>
#include <QWidget>

/// The control that has this name for a screen reader.
template <typename Control> Control* controlNamed(const QWidget& window, const QString& name)
{
    for (auto* control : window.findChildren<Control*>())
        if (control->accessibleName() == name)
            return control;
    return nullptr;
}

/// Chooses an entry like a user who clicks it in the list.
inline void choose(QComboBox* list, const QString& text)
{
    list->setCurrentText(text);
    Q_EMIT list->activated(list->currentIndex());
}

inline bool shows(const QWidget& window, const QString& text)
{
    const QList<QLabel*> labels = window.findChildren<QLabel*>();
    return std::ranges::any_of(
        labels, [&](const QLabel* label) { return label->isVisibleTo(&window) && label->text().contains(text); });
}
