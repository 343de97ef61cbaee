#pragma once

#include <optional>
#include <QDateTime>
#include <QWidget>

class Label;
class QDateTimeEdit;

/// A date and time that is empty until somebody sets it. A normal date picker always has a value, which the user might
/// approve without noticing.
class DateField : public QWidget
{
    Q_OBJECT

public:
    /// The placeholder explains what happens if there's no date.
    explicit DateField(const QString& placeholder);

    std::optional<QDateTime> date() const;
    /// `isDateOnly` hides the time, for an all-day event.
    void setDate(const QDateTime& date, bool isDateOnly = false);
    bool isDateOnly() const { return m_isDateOnly; }
    /// In the format for `parseDate`. Empty if no date is set.
    QString text() const;
    /// The initial date when the user opens the picker. By default, it's the next full hour.
    void suggest(const QDateTime& date) { m_suggestion = date; }

Q_SIGNALS:
    /// The user has changed the date.
    void edited();

private:
    void showWeekday();

    QDateTimeEdit* const m_picker;
    Label* const m_weekdayLabel;
    QWidget* const m_placeholder;
    std::optional<QDateTime> m_date;
    std::optional<QDateTime> m_suggestion;
    bool m_isDateOnly = false;
};
