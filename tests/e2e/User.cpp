#include "e2e/User.h"

#include "support/Await.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {
const QStringList clickableRoles = {u"push button"_s, u"check box"_s, u"radio button"_s,  u"toggle button"_s,
                                    u"combo box"_s,   u"text"_s,      u"password text"_s, u"list item"_s,
                                    u"table cell"_s,  u"cell"_s,      u"menu item"_s,     u"page tab"_s,
                                    u"link"_s};

/// Describes the window that the X server has under the pointer, and its children. If it's a frame, one of those has
/// the name.
QString windowUnderPointer(const QStringList& movement = {})
{
    const QString pointer = output(u"xdotool"_s, movement + QStringList{u"getmouselocation"_s});
    return output(u"xwininfo"_s, {u"-id"_s, pointer.section(u':', -1), u"-children"_s, u"-stats"_s});
}

/// Moves the pointer, and returns the geometry of the window that the X server has there.
QRect pointAt(QPoint point)
{
    const QString facts = windowUnderPointer({u"mousemove"_s, QString::number(point.x()), QString::number(point.y())});
    const auto number = [&facts](const QString& key) { return facts.section(key, 1).section(u'\n', 0, 0).toInt(); };
    return {number(u"Absolute upper-left X:"_s), number(u"Absolute upper-left Y:"_s), number(u"Width:"_s),
            number(u"Height:"_s)};
}

/// If a window has a frame, xdotool returns the frame.
bool isWindowOrFrame(const QRect& found, const QRect& window)
{
    return found.contains(window) && window.marginsAdded({4, 32, 4, 8}).contains(found);
}

/// Returns false if it can't be clicked yet. If it's out of view, this scrolls one step closer.
bool tryToClick(const Control& control, const QString& button)
{
    // Two quick clicks on the same spot would be a double click, which only counts once.
    static int side = 3;
    const QPoint middle = control.place.center() + QPoint(side, 0);
    const bool isInView = control.viewport.contains(middle);
    // At the margin, where the wheel doesn't change a combo box.
    const QPoint margin(control.viewport.left() + 2, control.viewport.center().y());
    // Qt says that a window is visible before the window manager has shown and placed it.
    if (!isWindowOrFrame(pointAt(isInView ? middle : margin), control.window) && !control.window.isNull())
        return false;
    const QString wheel = middle.y() < margin.y() ? u"4"_s : u"5"_s;
    output(u"xdotool"_s, {u"click"_s, isInView ? button : wheel});
    side = isInView ? -side : side;
    return isInView;
}
} // namespace

User::User(Program& program) : m_program(program)
{
    program.addToEnvironment(m_reader.environment());
}

testing::AssertionResult User::openSettings(const QString& section)
{
    // If it started any sooner, the second process could be the one that keeps running.
    if (!waitUntil([this] { return m_reader.isConnected(); }))
        return testing::AssertionFailure() << "the program didn't start";
    m_program.startAgain();
    return click(section, Qt::LeftButton, u"check box"_s); // a setting on the page may have the same name
}

testing::AssertionResult User::click(const QString& name, Qt::MouseButton button, const QString& role)
{
    QRect lastPlace;
    bool hasRead = false;
    const bool isClicked = waitUntil([&] {
        const QList<Control> shown = m_reader.controls();
        QList<Control> found = shown;
        found.removeIf([&](const Control& control) {
            return control.name != name || !control.isEnabled || !clickableRoles.contains(control.role) ||
                   (!role.isEmpty() && control.role != role);
        });
        const auto isQuestion = [&](const Control& control) {
            return control.role == u"dialog"_s && control.window == found.last().window;
        };
        // A window that opens unexpectedly ignores clicks at first.
        if (!hasRead && !found.isEmpty() && std::ranges::any_of(shown, isQuestion))
            hasRead = await(sleepFor(600ms));
        // Wait until it's at the same place twice, because a new page is laid out a moment after it's shown.
        return !found.isEmpty() && std::exchange(lastPlace, found.last().place) == found.last().place &&
               tryToClick(found.last(), button == Qt::RightButton ? u"3"_s : u"1"_s);
    });
    return isClicked ? testing::AssertionSuccess() : missing(name);
}

testing::AssertionResult User::choose(const QString& label, const QString& entry)
{
    const testing::AssertionResult opened = click(label);
    // The entry is now under the pointer. Any sooner, clicking on it would be the second half of a double click.
    await(sleepFor(std::chrono::milliseconds(QApplication::doubleClickInterval())));
    return opened ? click(entry) : opened;
}

testing::AssertionResult User::sees(const QString& text)
{
    const auto hasText = [&text](const Control& control) {
        return control.name.contains(text) || control.content.contains(text);
    };
    return waitUntil([&] { return std::ranges::any_of(m_reader.controls(), hasText); }) ? testing::AssertionSuccess()
                                                                                        : missing(text);
}

QStringList User::valuesOf(const QStringList& labels)
{
    QStringList values;
    EXPECT_TRUE(waitUntil([&] {
        QStringList texts;
        for (const Control& control : m_reader.controls()) {
            if (control.role == "label"_L1)
                texts << control.name;
        }
        values.clear();
        for (const QString& label : labels) {
            if (texts.contains(label))
                values << texts.value(texts.lastIndexOf(label) + 1);
        }
        return values.size() == labels.size();
    })) << missing(labels.join(u", "_s));
    return values;
}

testing::AssertionResult User::missing(const QString& name)
{
    testing::AssertionResult failure = testing::AssertionFailure()
                                       << '"' << qPrintable(name) << "\" is missing, disabled or covered. There is:";
    for (const Control& control : m_reader.controls()) {
        if (control.name.isEmpty() && control.content.isEmpty())
            continue;
        failure << "\n  " << qPrintable(control.role) << ": " << qPrintable(control.name);
        if (!control.content.isEmpty() && control.content != control.name)
            failure << " \"" << qPrintable(control.content) << '"';
        if (!control.isEnabled)
            failure << " (disabled)";
    }
    return failure << "\nThe pointer is over:\n"
                   << qPrintable(windowUnderPointer().split(u'\n').filter(u"\""_s).join(u'\n'));
}
