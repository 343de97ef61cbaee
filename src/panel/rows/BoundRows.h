#pragma once

#include "config/Setting.h"
#include "panel/rows/OptionRow.h"
#include "ui/controls/SegmentedControl.h"
#include "ui/settings/SettingsRow.h"

#include <algorithm>
#include <functional>

/// Rows that show a setting and let the user change it. They also follow changes made elsewhere, without setting the
/// value again.
namespace BoundRows {

SettingsRow* switchRow(Symbol icon, const QString& title, Setting<bool>& setting);

/// Enables the row only while the setting is on.
QWidget* enabledBy(const Setting<bool>& isOn, QWidget* row);

/// A row for one of a setting's values. The other values have their own rows. If the settings file may contain other
/// values, `meaning` maps them to one of these.
template <typename T>
OptionRow* optionRow(Symbol icon, const QString& title, Setting<T>& setting, const T& value,
                     const std::type_identity_t<std::function<T(T)>>& meaning = std::identity())
{
    auto* row = new OptionRow(icon, title);
    const auto isChosen = [&setting, value, meaning] { return meaning(setting()) == value; };
    const auto show = [row, isChosen] { row->setChecked(isChosen()); };
    show();
    setting.whenChanged(row, show);
    QObject::connect(row, &OptionRow::toggled, row, [&setting, value, isChosen](bool isOn) {
        if (isOn && !isChosen()) // false if the row is only following the setting
            setting.set(value);
    });
    return row;
}

template <typename T> struct Segment
{
    QString title;
    T value;
};

/// If the stored value has no segment, `otherwise` is shown.
template <typename T>
SettingsRow* segmentedRow(Symbol icon, const QString& title, Setting<T>& setting, const QList<Segment<T>>& segments,
                          const T& otherwise = {})
{
    auto* control = new SegmentedControl({});
    for (const Segment<T>& segment : segments)
        control->addTab(segment.title);
    const auto show = [control, &setting, segments, otherwise] {
        const QSignalBlocker silent(control);
        auto shown = std::ranges::find(segments, setting(), &Segment<T>::value);
        if (shown == segments.end())
            shown = std::ranges::find(segments, otherwise, &Segment<T>::value);
        control->setCurrentIndex(int(shown - segments.begin()));
    };
    show();
    setting.whenChanged(control, show);
    QObject::connect(control, &SegmentedControl::currentChanged, control,
                     [&setting, segments](int index) { setting.set(segments[index].value); });
    return new SettingsRow(icon, title, control);
}

} // namespace BoundRows
