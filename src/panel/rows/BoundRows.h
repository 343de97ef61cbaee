#pragma once

#include "config/Setting.h"
#include "panel/rows/OptionRow.h"
#include "ui/controls/SegmentedControl.h"
#include "ui/settings/SettingsRow.h"

#include <algorithm>
#include <functional>

/// Rows that show a setting and let the user change it. They follow its changes from elsewhere and announce none of
/// their own for them.
namespace BoundRows {

SettingsRow* switchRow(Symbol icon, const QString& title, Setting<bool>& setting);

/// Lets the user change the row only while the setting is on.
QWidget* enabledBy(const Setting<bool>& isOn, QWidget* row);

/// One of the values that a setting can have; its other values have rows of their own. Where the file may hold any
/// other, `meaning` tells as which one it counts.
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
        if (isOn && !isChosen()) // it doesn't only follow
            setting.set(value);
    });
    return row;
}

template <typename T> struct Segment
{
    QString title;
    T value;
};

/// A stored value that no segment has is shown as `otherwise`.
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
