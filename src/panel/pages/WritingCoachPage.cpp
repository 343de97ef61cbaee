/*
 * Builds the page for rewriting selected text: the main switch, the shortcut, the actions to offer
 * and the tone. The check boxes and the slider are tied to their settings in both directions:
 * showSetting copies the setting into the control, and the control's signal writes the setting.
 * Each action box rewrites the whole list of visible actions, so the boxes share one setting and
 * follow each other's changes through it.
 */
#include "ai/prompts/RewriteAction.h"
#include "ai/prompts/ToneStyle.h"
#include "base/text/Text.h"
#include "config/Settings.h"
#include "panel/pages/Pages.h"
#include "panel/pages/SettingsPage.h"
#include "panel/rows/BoundRows.h"
#include "platform/KeyWatcher.h"
#include "ui/labels/CenteredLabel.h"
#include "ui/labels/Label.h"
#include "ui/labels/ShortcutBadgeView.h"

#include <QCheckBox>
#include <QGridLayout>
#include <QSlider>
#include <QStyle>

using namespace Qt::StringLiterals;

namespace {
constexpr int step = Theme::step;
constexpr QMargins rowMargins(step * 4, step * 3, step * 4, step * 3);

QWidget* newShortcutRow()
{
    auto* row = new ShortcutBadgeView(KeyWatcher::shared().chordName(KeyWatcher::Chord::rewrite),
                                      qtTrId("instructions.rewriteSelectedText"));
    row->setContentsMargins(rowMargins);
    return row;
}

// The handlers keep a reference to the action, so it has to be an element of the lasting
// rewriteActions, not a temporary copy.
QCheckBox* newActionBox(const RewriteActionInfo& action)
{
    Setting<QString>& setting = Settings::shared().rewriteVisibleActions;
    auto* box = new QCheckBox(action.title());
    box->setAccessibleName(action.name.toString());
    const auto showSetting = [box, &setting, &action] {
        box->setChecked(RewriteAction::visibleKinds(setting()).contains(action.kind));
    };
    showSetting();
    setting.whenChanged(box, showSetting);
    QObject::connect(box, &QCheckBox::toggled, box, [box, &setting, &action](bool isOn) {
        // The list is read again at each click, because other boxes may have changed it since this
        // box was created.
        const QList<RewriteAction::Kind> visibleKinds = RewriteAction::visibleKinds(setting());
        QStringList names;
        // Going through rewriteActions keeps the names in that order, whatever the order of
        // clicks. If the first and third actions are stored and the second is turned on, the
        // result is first, second, third, joined by commas.
        for (const RewriteActionInfo& each : rewriteActions) {
            if (each.kind == action.kind ? isOn : visibleKinds.contains(each.kind))
                names << each.name.toString();
        }
        if (names.isEmpty())
            box->setChecked(true); // at least one has to stay selected
        else
            setting.set(names.join(u','));
    });
    return box;
}

QWidget* newActionBoxes()
{
    constexpr int columns = 3;
    auto* boxes = new QWidget;
    auto* grid = new QGridLayout(boxes);
    grid->setContentsMargins(rowMargins);
    grid->setVerticalSpacing(step * 2);
    grid->setHorizontalSpacing(step); // otherwise, this page would be wider than the others
    // The kind serves as the position: with three columns, kind 4 goes to row 1, column 1. Two
    // actions with the same kind would land in the same cell.
    for (const RewriteActionInfo& action : rewriteActions)
        grid->addWidget(newActionBox(action), action.kind / columns, action.kind % columns);
    return boxes;
}

// The slider's position is an index into toneStyles and also the number of a ToneStyle, so the
// table has to keep the order of the enumeration.
QWidget* newToneSlider()
{
    constexpr int count = int(std::size(toneStyles));
    auto* slider = new QSlider(Qt::Horizontal);
    slider->setAccessibleName(qtTrId("settings.formatting.tone"));
    slider->setRange(0, count - 1);
    // A page step is 10 by default, which would jump past several tones at once.
    slider->setPageStep(1);
    slider->setTickPosition(QSlider::TicksBelow);
    slider->setTickInterval(1);
    auto* toneLabel = new CenteredLabel({}, Theme::Text::heading, Label::Tone::accent);

    Setting<QString>& setting = Settings::shared().toneStyle;
    const auto showSetting = [slider, toneLabel, &setting] {
        const ToneStyle tone = toneStyleFrom(setting()).value_or(ToneStyle::automatic);
        // Without the blocker, setValue() would emit valueChanged and write the setting. A stored
        // name that can't be read would then be replaced with the automatic tone just because the
        // page was opened.
        const QSignalBlocker silent(slider);
        slider->setValue(int(tone));
        toneLabel->setText(u"%1 %2"_s.arg(toneStyles[int(tone)].emoji, localizedName(tone)));
    };
    showSetting();
    setting.whenChanged(slider, showSetting);
    QObject::connect(slider, &QSlider::valueChanged, slider,
                     [&setting](int position) { setting.set(toneStyles[position].name.toString()); });

    // Each name is as wide as the distance between two stops, so that it's centered below its own stop.
    constexpr int nameWidth = step * 10;
    // At the first stop, the middle of the handle is half a handle away from the slider's edge. If
    // a name were 100 pixels wide and the handle 20, the overhang would be 40, and the middle of
    // the handle would be at 40 + 10 = 50, which is the middle of the first name.
    const int overhang = (nameWidth - slider->style()->pixelMetric(QStyle::PM_SliderLength, nullptr, slider)) / 2;
    auto* track = new QHBoxLayout;
    track->setContentsMargins(overhang, 0, overhang, 0);
    track->addWidget(slider);
    auto* names = new QHBoxLayout;
    names->setSpacing(0);
    for (const ToneStyleInfo& tone : toneStyles) {
        // Only the start of each name fits below its stop. The label above the slider has the
        // whole name of the chosen tone.
        auto* name = new CenteredLabel(firstCharacters(localizedName(tone.tone), 4), Theme::Text::caption);
        name->setFixedWidth(nameWidth);
        // Stretches go only between names, so the outer names stay at the edges and extra width is
        // shared out evenly, as it is between the slider's stops.
        if (names->count() > 0)
            names->addStretch();
        names->addWidget(name);
    }

    auto* block = new QWidget;
    auto* column = new QVBoxLayout(block);
    column->setContentsMargins(rowMargins);
    column->setSpacing(step);
    column->addWidget(toneLabel);
    column->addLayout(track);
    column->addLayout(names);
    return block;
}
} // namespace

QWidget* newWritingCoachPage()
{
    return SettingsPage::page({
        SettingsPage::text(qtTrId("settings.writingCoach.description")),
        SettingsPage::card({BoundRows::switchRow(Symbol::switches, qtTrId("settings.writingCoach.enable"),
                                                 Settings::shared().rewriteEnabled)}),
        SettingsPage::section(qtTrId("settings.writingCoach.shortcut"), {newShortcutRow()}),
        SettingsPage::section(qtTrId("settings.writingCoach.actions"), {newActionBoxes()}),
        SettingsPage::section(qtTrId("settings.formatting.tone"), {newToneSlider()}),
    });
}
