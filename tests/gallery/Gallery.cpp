/*
 * Fills one scrollable page with sample widgets from small factory functions. Each factory returns
 * a widget without a parent, and the layout that receives it makes the page its owner. main reads
 * the options first and stores the text length, layout direction and appearance, because the
 * factories take up these values while they build. allColumns then arranges everything for the
 * requested width. The program runs until its window is closed, or, if a picture is requested,
 * saves the page and ends with a status that tells whether this worked.
 */
#include "base/text/Translations.h"
#include "config/Settings.h"
#include "support/TemporaryHome.h"
#include "ui/controls/Button.h"
#include "ui/controls/HoverButton.h"
#include "ui/controls/PasteableTextView.h"
#include "ui/controls/SearchField.h"
#include "ui/controls/SegmentedControl.h"
#include "ui/controls/Switch.h"
#include "ui/labels/Label.h"
#include "ui/labels/ShortcutBadgeView.h"
#include "ui/labels/Spinner.h"
#include "ui/labels/StatusLabel.h"
#include "ui/labels/SymbolView.h"
#include "ui/settings/DynamicSectionHeader.h"
#include "ui/settings/EditableListView.h"
#include "ui/settings/SettingsCard.h"
#include "ui/settings/SettingsRow.h"

#include <QApplication>
#include <QComboBox>
#include <QCommandLineParser>
#include <QGridLayout>
#include <QHeaderView>
#include <QLineEdit>
#include <QMenu>
#include <QMetaEnum>
#include <QProgressBar>
#include <QRadioButton>
#include <QScrollArea>
#include <QSlider>
#include <QSpinBox>
#include <QTableWidget>
#include <QTimer>
#include <QToolButton>

using namespace Qt::StringLiterals;

// Shows all controls in all states. Look at it while you change one, or to find out which ones exist.
namespace {

// Has to be set before the first widget is built: say() reads it only while texts are created, so
// a later change would not reach existing labels.
bool longTexts = false;

/// Returns the English text, or one that is as long as the longest translation.
QString say(const QString& text)
{
    // The English text stays in front, so a lengthened label can still be recognized.
    return longTexts ? text + u" — und zwar mit allen dazugehörigen Zusatzeinstellungen"_s : text;
}

// Returns the same pointer with its own type, so a widget can be disabled in the middle of an
// argument list. Qt also disables the children of a disabled widget.
template <typename Widget> Widget* disabled(Widget* widget)
{
    widget->setEnabled(false);
    return widget;
}

// Adding the widgets to the layout makes the row their parent. The stretch at the end takes the
// spare width, so they stay together at the side where the text direction begins.
QWidget* inRow(std::initializer_list<QWidget*> widgets)
{
    auto* row = new QWidget;
    auto* layout = new QHBoxLayout(row);
    layout->setContentsMargins({});
    for (QWidget* widget : widgets)
        layout->addWidget(widget);
    layout->addStretch();
    return row;
}

// A stack of titled sections. Call add() for each section and end() once after the last, since
// anything added later would land below the stretch.
class Column : public QWidget
{
public:
    Column()
    {
        m_layout->setContentsMargins({});
        m_layout->setSpacing(Theme::step * 3);
    }
    void add(const QString& header, std::initializer_list<QWidget*> widgets)
    {
        // This space comes on top of the layout's own spacing and sets sections further apart than
        // the widgets within one. The first section gets none, so both columns begin at the same
        // height.
        if (m_layout->count() > 0)
            m_layout->addSpacing(Theme::step * 3);
        m_layout->addWidget(new DynamicSectionHeader(header));
        for (QWidget* widget : widgets)
            m_layout->addWidget(widget);
    }
    // Takes the height that is left over if the other column is taller. Without it, the layout
    // would spread that height among the sections.
    void end() { m_layout->addStretch(); }

private:
    // The initializer installs the layout before the constructor's body runs, so the body can
    // configure it. The widget owns it.
    QVBoxLayout* m_layout = new QVBoxLayout(this);
};

// The first choice is the selected one, because a QComboBox selects index 0 when it gets its first
// items.
QComboBox* popUpButton(const QStringList& choices)
{
    auto* button = new QComboBox;
    button->addItems(choices);
    return button;
}

Switch* newSwitch(bool isOn)
{
    auto* control = new Switch;
    control->setChecked(isOn);
    return control;
}

QWidget* settings()
{
    auto* card = new SettingsCard;
    card->addRow(new SettingsRow(Symbol::brain, say(u"Provider"_s),
                                 popUpButton({u"Ollama (Local)"_s, u"Anthropic (Claude)"_s, u"Mistral"_s})));
    card->addRow(new SettingsRow(Symbol::network, say(u"Status"_s),
                                 new StatusLabel(u"Running"_s, StatusLabel::Status::success)));
    card->addRow(new SettingsRow(Symbol::key, say(u"API Key"_s), new Button(u"Set API Key…"_s)));
    card->addRow(new SettingsRow(Symbol::lightning, say(u"Start at Login"_s), newSwitch(true)));
    card->addRow(new SettingsRow(Symbol::privacy, say(u"Privacy mode"_s), newSwitch(false)));
    // Disabling the row reaches the switch inside it as well, so this shows a switch that is on
    // but can't be changed.
    card->addRow(disabled(new SettingsRow(Symbol::lock, say(u"Managed by your organization"_s), newSwitch(true))));
    return card;
}

// Each kind has its own column, with the enabled button in row 0 and the disabled one in row 1.
// Row 2 holds the variants with an icon or a menu.
QWidget* buttons()
{
    using Kind = Button::Kind;
    auto* grid = new QWidget;
    auto* layout = new QGridLayout(grid);
    layout->setContentsMargins({});
    const std::pair<QString, Kind> kinds[] = {{u"Save"_s, Kind::primary},
                                              {u"Cancel"_s, Kind::secondary},
                                              {u"Delete"_s, Kind::destructive},
                                              {u"Learn more"_s, Kind::quiet}};
    int column = 0;
    for (const auto& [text, kind] : kinds) {
        layout->addWidget(new Button(text, kind), 0, column);
        // The column only advances after both buttons of a kind are placed: Save gets (0, 0) and
        // (1, 0), Cancel gets (0, 1) and (1, 1).
        layout->addWidget(disabled(new Button(text, kind)), 1, column++);
    }
    auto* withIcon = new Button(u"Import"_s);
    withIcon->setIcon(icon(Symbol::download));
    withIcon->setToolTip(u"Reads commands from a file"_s);
    auto* withMenu = new Button(u"More"_s);
    // The menu has the button as its parent and is therefore deleted with it.
    withMenu->setMenu(new QMenu(withMenu));
    withMenu->menu()->addAction(u"Export…"_s);
    withMenu->menu()->addAction(u"Duplicate"_s);
    auto* primaryIcon = new Button(u"Add"_s, Kind::primary);
    primaryIcon->setIcon(icon(Symbol::add));
    layout->addWidget(primaryIcon, 2, 0);
    layout->addWidget(withIcon, 2, 1);
    layout->addWidget(withMenu, 2, 2);
    return grid;
}

HoverButton* quickAction(Symbol symbol, const QString& text)
{
    auto* button = new HoverButton(text);
    button->setIcon(icon(symbol));
    // A minimum instead of a fixed height leaves the button free to grow.
    button->setMinimumHeight(Theme::step * 12);
    return button;
}

QWidget* quickActions()
{
    auto* grid = new QWidget;
    auto* layout = new QGridLayout(grid);
    layout->setContentsMargins({});
    // Equal stretch factors divide the width evenly, as long as both texts fit into their halves.
    layout->setColumnStretch(0, 1);
    layout->setColumnStretch(1, 1);
    // Only this row passes its texts through say(), so with --long it shows long texts above the
    // short ones of the second row.
    layout->addWidget(quickAction(Symbol::chat, say(u"Ask AI"_s)), 0, 0);
    layout->addWidget(quickAction(Symbol::code, say(u"Explain Code"_s)), 0, 1);
    layout->addWidget(quickAction(Symbol::repair, u"Fix Code"_s), 1, 0);
    layout->addWidget(quickAction(Symbol::globe, u"Translate"_s), 1, 1);
    return grid;
}

// Shows fields both empty and filled, since a placeholder is visible only while there is no text.
QWidget* fields()
{
    auto* group = new QWidget;
    auto* layout = new QVBoxLayout(group);
    layout->setContentsMargins({});
    auto* emptyField = new QLineEdit;
    emptyField->setPlaceholderText(say(u"How friends call you"_s));
    auto* filledField = new QLineEdit;
    // The emoji is one visible character made of four code points, joined by a zero-width joiner.
    // It shows whether the field draws it as a single picture.
    filledField->setText(u"Ada Lovelace 👩🏽‍💻"_s);
    auto* search = new SearchField(u"Search memories…"_s);
    auto* filledSearch = new SearchField(u"Search memories…"_s);
    filledSearch->setText(u"signature"_s);
    auto* text = new PasteableTextView(say(u"Describe what the app should do…"_s));
    text->setFixedHeight(Theme::step * 20);
    auto* number = new QSpinBox;
    // The range must come before the value. A QSpinBox ends at 99 by default and would reduce
    // 11434 to that.
    number->setRange(1, 65535);
    number->setValue(11434);
    auto* editable = popUpButton({u"llama3.2"_s});
    editable->setEditable(true);
    layout->addWidget(emptyField);
    layout->addWidget(filledField);
    layout->addWidget(disabled(new QLineEdit));
    layout->addWidget(search);
    layout->addWidget(filledSearch);
    layout->addWidget(text);
    layout->addWidget(inRow({number, editable, disabled(popUpButton({u"None"_s}))}));
    return group;
}

QWidget* choices()
{
    auto* group = new QWidget;
    auto* layout = new QVBoxLayout(group);
    layout->setContentsMargins({});
    auto* partlyChecked = new QCheckBox(u"Some"_s);
    // Makes clicks go through all three states, so the partial one can be reached again after it
    // was left.
    partlyChecked->setTristate(true);
    partlyChecked->setCheckState(Qt::PartiallyChecked);
    auto* on = new QCheckBox(u"Don't ask again"_s);
    on->setChecked(true);
    auto* radioButton = new QRadioButton(u"Confirm"_s);
    radioButton->setChecked(true);
    auto* segments = new SegmentedControl({u"Auto"_s, u"Confirm"_s, u"Block"_s});
    segments->setCurrentIndex(1);
    auto* tone = new QSlider(Qt::Horizontal);
    // Seven positions, from 0 to 6. With an interval of 1, each has its own tick, and the value 2
    // sits on the third.
    tone->setRange(0, 6);
    tone->setValue(2);
    tone->setTickPosition(QSlider::TicksBelow);
    tone->setTickInterval(1);
    auto* progress = new QProgressBar;
    progress->setValue(60);
    auto* busyProgress = new QProgressBar;
    // If minimum and maximum are both 0, a QProgressBar shows that it is busy instead of a
    // percentage.
    busyProgress->setRange(0, 0);
    layout->addWidget(inRow({on, new QCheckBox(u"Off"_s), partlyChecked, disabled(new QCheckBox(u"Disabled"_s))}));
    // Radio buttons with the same parent exclude each other. As inRow() puts these into one row
    // widget, choosing Auto clears Confirm.
    layout->addWidget(inRow({radioButton, new QRadioButton(u"Auto"_s), disabled(new QRadioButton(u"Disabled"_s))}));
    layout->addWidget(inRow({segments, disabled(new SegmentedControl({u"On"_s, u"Off"_s}))}));
    layout->addWidget(tone);
    layout->addWidget(progress);
    layout->addWidget(busyProgress);
    layout->addWidget(inRow({new Spinner, new Spinner(32), new Label(u"Formatting…"_s, Theme::Text::caption)}));
    return group;
}

QWidget* table()
{
    // The four rows must match the number of texts below, because setItem() doesn't add rows.
    auto* table = new QTableWidget(4, 3);
    table->setHorizontalHeaderLabels({u"Memory"_s, u"Category"_s, u"Confidence"_s});
    table->verticalHeader()->hide();
    table->setShowGrid(false);
    table->setSelectionBehavior(QAbstractItemView::SelectRows);
    // The first column takes the width that the other two leave.
    table->horizontalHeader()->setSectionResizeMode(0, QHeaderView::Stretch);
    const QStringList texts = {u"Signs mails with “Best, Ada”"_s, u"Writes about compilers"_s,
                               u"Prefers short answers"_s, u"Works in London"_s};
    for (int row = 0; row < texts.size(); ++row) {
        table->setItem(row, 0, new QTableWidgetItem(texts[row]));
        // Odd rows are Work and even ones Style. The confidence falls by 10 per row: 90, 80, 70
        // and 60 %.
        table->setItem(row, 1, new QTableWidgetItem(row % 2 ? u"Work"_s : u"Style"_s));
        table->setItem(row, 2, new QTableWidgetItem(QString::number(90 - row * 10) + u" %"_s));
    }
    table->selectRow(1);
    table->setFixedHeight(Theme::step * 40);
    return table;
}

// A QMenu is a popup window by default. With the flags of a plain widget, it can take its place in
// a layout and be seen without a click.
QMenu* embedded(QMenu* menu)
{
    menu->setWindowFlags(Qt::Widget);
    return menu;
}

QWidget* menus()
{
    auto* commands = new QMenu;
    commands->addAction(icon(Symbol::copy), u"Copy"_s, QKeySequence::Copy, commands, [] {});
    QAction* current = commands->addAction(icon(Symbol::pin), u"Pin"_s);
    commands->addAction(u"Rename…"_s);
    commands->addSeparator();
    commands->addAction(icon(Symbol::trash), u"Delete"_s)->setEnabled(false);
    auto* models = new QMenu;
    QAction* model = models->addAction(u"llama3.2"_s);
    model->setCheckable(true);
    model->setChecked(true);
    models->addAction(u"mistral-nemo"_s)->setCheckable(true);
    models->addSeparator();
    models->addMenu(u"More models"_s)->addAction(u"qwen"_s);
    QWidget* row = inRow({embedded(commands), embedded(models)});
    // Highlights Pin as if the pointer were on it, so that this state is visible too, even in a
    // saved picture.
    commands->setActiveAction(current);
    return row;
}

// Each symbol takes two grid columns, one for the image and one for its name. With 6 columns,
// symbol 7 is placed in row 1 (7 / 6), in grid columns 2 and 3 (7 % 6 * 2 and the next one). The
// names come from the enum's meta-object, so new symbols appear here by themselves.
QWidget* symbols(int columns)
{
    auto* grid = new QWidget;
    auto* layout = new QGridLayout(grid);
    layout->setContentsMargins({});
    const QMetaEnum names = QMetaEnum::fromType<Symbol>();
    for (int i = 0; i < names.keyCount(); ++i) {
        auto* name = new Label(QString::fromLatin1(names.key(i)), Theme::Text::caption);
        name->setWordWrap(false);
        // Uses the index as the enumerator's value. This needs enumerators that count up from 0
        // without gaps, or else images and names would no longer match.
        layout->addWidget(new SymbolView(Symbol(i)), i / columns, i % columns * 2);
        layout->addWidget(name, i / columns, i % columns * 2 + 1);
    }
    return grid;
}

QWidget* type()
{
    auto* group = new QWidget;
    auto* layout = new QVBoxLayout(group);
    layout->setContentsMargins({});
    layout->addWidget(new Label(say(u"Good morning, Ada"_s), Theme::Text::title));
    layout->addWidget(new Label(say(u"What Quorin has learned"_s), Theme::Text::heading));
    layout->addWidget(new Label(u"Quorin learns your writing style, preferences and terminology. 🎩 💪 🤗 ✂️ 📝"_s));
    layout->addWidget(new Label(u"These facts stay on this machine."_s, Theme::Text::caption));
    layout->addWidget(new Label(u"git commit --amend"_s, Theme::Text::monospaced));
    layout->addWidget(
        new Label(u"Your memory facts may be sent to cloud AI providers."_s, Theme::Text::body, Label::Tone::danger));
    return group;
}

QWidget* list()
{
    auto* list = new EditableListView(Symbol::excludedApplication, u"No excluded apps"_s, 100);
    list->setItems({u"org.keepassxc.KeePassXC"_s, u"com.bitwarden.desktop"_s});
    return list;
}

// The setting has to be written first, since applyAppearance() isn't told which appearance to use.
void showAppearance(bool isDark)
{
    Settings::shared().appearanceMode.set(int(isDark ? AppearanceMode::dark : AppearanceMode::light));
    Theme::applyAppearance();
}

QWidget* appearance()
{
    auto* choice = new SegmentedControl({u"Light"_s, u"Dark"_s});
    // The comparison serves as an index: false selects Light at 0, true selects Dark at 1.
    choice->setCurrentIndex(Theme::currentAppearance() == Theme::Appearance::dark);
    // Connected after the index is set, so building the control doesn't apply an appearance
    // itself.
    QObject::connect(choice, &QTabBar::currentChanged, [](int index) { showAppearance(index == 1); });
    return inRow({choice});
}

QWidget* allColumns(int width)
{
    auto* firstColumn = new Column;
    firstColumn->add(u"Appearance"_s, {appearance()});
    firstColumn->add(u"Type"_s, {type()});
    firstColumn->add(say(u"Settings"_s), {settings()});
    firstColumn->add(u"Quick actions"_s, {quickActions()});
    firstColumn->add(u"List"_s, {list(), new EditableListView(Symbol::folder, u"No folders yet"_s, 60)});
    firstColumn->add(u"Shortcut"_s, {new ShortcutBadgeView(u"Super + Shift + V"_s, say(u"Open Clipboard History"_s))});
    firstColumn->end();

    auto* secondColumn = new Column;
    secondColumn->add(u"Buttons"_s, {buttons()});
    secondColumn->add(u"Fields"_s, {fields()});
    secondColumn->add(u"Choices"_s, {choices()});
    secondColumn->add(u"Table"_s, {table()});
    secondColumn->add(u"Menus"_s, {menus()});
    secondColumn->end();

    // Decided once, from the requested width, so resizing the window doesn't rearrange the
    // columns. At 960, they stand side by side above 6 columns of symbols (960 / 150). At 600, the
    // second goes below the first, and there are 4 columns of symbols.
    const bool isWide = width >= 800;
    auto* page = new QWidget;
    auto* grid = new QGridLayout(page);
    grid->setContentsMargins(Theme::step * 6, Theme::step * 6, Theme::step * 6, Theme::step * 6);
    grid->setHorizontalSpacing(Theme::step * 10);
    grid->setVerticalSpacing(Theme::step * 6);
    grid->addWidget(firstColumn, 0, 0);
    grid->addWidget(secondColumn, isWide ? 0 : 1, isWide ? 1 : 0);
    // The symbols are in row 2 in both arrangements. In the wide one, row 1 just stays empty.
    grid->addWidget(symbols(width / 150), 2, 0, 1, isWide ? 2 : 1);
    grid->setColumnStretch(0, 1);
    grid->setColumnStretch(1, isWide ? 1 : 0);
    return page;
}

} // namespace

int main(int argc, char* argv[])
{
    // The color scheme must not depend on the user's settings.
    const TemporaryHome home;
    QApplication application(argc, argv);
    installTranslations();

    QCommandLineParser arguments;
    arguments.setApplicationDescription(u"Shows every control of the interface."_s);
    arguments.addHelpOption();
    arguments.addOptions({{u"dark"_s, u"Start in the dark appearance."_s},
                          {u"long"_s, u"Show texts as long as translations can be."_s},
                          {u"rtl"_s, u"Lay out from right to left."_s},
                          {u"width"_s, u"The window's width."_s, u"pixels"_s, u"960"_s},
                          {u"picture"_s, u"Save a picture of everything and end."_s, u"file"_s}});
    // Ends the program here if help is requested or an option is unknown.
    arguments.process(application);
    longTexts = arguments.isSet(u"long"_s);
    if (arguments.isSet(u"rtl"_s))
        QApplication::setLayoutDirection(Qt::RightToLeft);
    showAppearance(arguments.isSet(u"dark"_s));

    // Declared after the application, so the window and the page it owns are destroyed before it.
    QScrollArea window;
    window.setWindowTitle(u"Gallery"_s);
    window.setFrameShape(QFrame::NoFrame);
    // Lets the page follow the window's width, so that the stretch factors of its columns take
    // effect.
    window.setWidgetResizable(true);
    const int width = arguments.value(u"width"_s).toInt();
    QWidget* page = allColumns(width);
    window.setWidget(page);
    window.resize(width, 800);
    window.show();

    const QString picture = arguments.value(u"picture"_s);
    if (!picture.isEmpty()) {
        // The delay lets the event loop show and lay out the window first. grab() draws the page
        // instead of the window, so the picture includes what is scrolled out of view. The exit
        // status is 1 if the file can't be saved.
        QTimer::singleShot(300, page, [page, picture] { QApplication::exit(page->grab().save(picture) ? 0 : 1); });
    }
    return QApplication::exec();
}
