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
/// values, `normalize` maps each to one that has a row.
template <typename T>
OptionRow* optionRow(Symbol icon, const QString& title, Setting<T>& setting, const T& value,
                     const std::type_identity_t<std::function<T(T)>>& normalize = std::identity())
{
    auto* row = new OptionRow(icon, title);
    const auto isChosen = [&setting, value, normalize] { return normalize(setting()) == value; };
    const auto showSetting = [row, isChosen] { row->setChecked(isChosen()); };
    showSetting();
    setting.whenChanged(row, showSetting);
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

/// If the stored value has no segment, the one for `fallback` is selected.
template <typename T>
SettingsRow* segmentedRow(Symbol icon, const QString& title, Setting<T>& setting, const QList<Segment<T>>& segments,
                          const T& fallback = {})
{
    auto* control = new SegmentedControl({});
    for (const Segment<T>& segment : segments)
        control->addTab(segment.title);
    const auto showSetting = [control, &setting, segments, fallback] {
        const QSignalBlocker silent(control);
        auto selected = std::ranges::find(segments, setting(), &Segment<T>::value);
        if (selected == segments.end())
            selected = std::ranges::find(segments, fallback, &Segment<T>::value);
        control->setCurrentIndex(int(selected - segments.begin()));
    };
    showSetting();
    setting.whenChanged(control, showSetting);
    QObject::connect(control, &SegmentedControl::currentChanged, control,
                     [&setting, segments](int index) { setting.set(segments[index].value); });
    return new SettingsRow(icon, title, control);
}

} // namespace BoundRows
