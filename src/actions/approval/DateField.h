#pragma once

#include <optional>
#include <QDateTime>
#include <QWidget>

class Label;
class QDateTimeEdit;

/// A date with its time that stays absent until somebody sets it: a picker can't be empty, and whatever it began with
/// would be approved unnoticed.
class DateField : public QWidget
{
    Q_OBJECT

public:
    /// The placeholder says what it means to leave the date absent.
    explicit DateField(const QString& placeholder, QWidget* parent = nullptr);

    std::optional<QDateTime> date() const;
    /// For whole days the time is hidden.
    void setDate(const QDateTime& date, bool isDay = false);
    bool isDay() const { return m_isDay; }
    /// As `parseDate` reads it; empty when it is absent.
    QString text() const;
    /// What the picker begins with when the user asks for it; otherwise that is the next full hour.
    void suggest(const QDateTime& date) { m_suggestion = date; }

Q_SIGNALS:
    /// By the user.
    void edited();

private:
    void showWeekday();

    QDateTimeEdit* const m_picker;
    Label* const m_weekday;
    QWidget* const m_absent;
    std::optional<QDateTime> m_date;
    std::optional<QDateTime> m_suggestion;
    bool m_isDay = false;
};
