/*
 * Takes the pictures of the program's larger windows, such as the chat, the clipboard history, and
 * the organizer. The cases first set up what the program will find: records in its stores, files
 * in its home folder, or the model's `replies`. Then they start it, open the window the way a user
 * would, and wait for a text that shows up last before they save the picture. The fixture searches
 * `replies` from the front and takes the first whose words are in the request, so their order
 * matters.
 */
#include "chat/ChatHistoryStore.h"
#include "clipboard/ClipboardHistoryStore.h"
#include "e2e/CodeEditor.h"
#include "e2e/pictures/Pictures.h"
#include "memory/UserMemoryStore.h"
#include "support/FolderTree.h"

#include <QPainter>

TEST_F(Pictures, Chat)
{
    // Makes a conversation with a single message. The title serves as both the message and the
    // summary, and the time lies the given number of days back.
    const auto earlier = [](const QString& title, int days) {
        const QDateTime time = QDateTime::currentDateTimeUtc().addDays(-days);
        return ChatConversation{.createdAt = time,
                                .updatedAt = time,
                                .messages = {{.role = ChatMessage::Role::user, .content = title, .timestamp = time}},
                                .aiSummary = title};
    };
    store<ChatHistoryStore>(QList{earlier(u"A Long Weekend in Lisbon"_s, 1), earlier(u"Notice Period for a Flat"_s, 1),
                                  earlier(u"Undoing the Last Commit"_s, 4), earlier(u"Dinner for Eight People"_s, 6)});
    // The reply with the title comes first. A prompt for a title that quotes the conversation also
    // contains the words of the second entry, and would get the long answer if that one came
    // first. The words are compared with the raw JSON of the request, so choose some without
    // quotes or line breaks, which look different there.
    replies = {{"brief, descriptive title", u"Sorting Photos by Month"_s},
               {"sort them by month", uR"(Yes. This moves each photo into a folder for the month it was taken:

```python
from pathlib import Path
from PIL import Image

for photo in Path("Photos").glob("*.jpg"):
    taken = Image.open(photo).getexif().get(306)  # "2026:05:17 09:30:12"
    if taken:
        folder = photo.parent / taken[:7].replace(":", "-")
        folder.mkdir(exist_ok=True)
        photo.rename(folder / photo.name)
```

- Photos **without a date** stay where they are.
- Try it on a *copy* of the folder first.)"_s}};
    start();
    ASSERT_TRUE(user.openSettings(u"Quick Actions"_s));
    ASSERT_TRUE(user.click(u"Ask AI"_s));
    ASSERT_TRUE(becomesActive(u"Quorin Chat"_s));
    // The question has to contain "sort them by month", because that's how `model` finds the
    // answer. The \r sends it.
    type(u"All the photos from my camera are in one folder. Can Python sort them by month?\r"_s);
    ASSERT_TRUE(user.sees(u"Sorting Photos by Month"_s));
    Picture().add(u"Quorin Chat"_s).save(u"chat"_s);
}

TEST_F(Pictures, Clipboard)
{
    using enum ClipboardContentType;
    // Each item is more than twice as old as the one before: 7 minutes, then 7 + 7 + 7 = 21, then
    // 49, 105, 217, 441, 889, and 1785, which is almost 30 hours. The items in the braces are
    // evaluated from left to right, so the list goes from the newest to the oldest.
    int minutes = 0;
    const auto copied = [&minutes](const QString& text, ClipboardContentType type, const QString& from,
                                   bool isPinned = false) {
        // In here, `text` is the parameter. It hides the content type of the same name, which the
        // calls below use.
        return ClipboardItem{.content = text,
                             .contentType = type,
                             .sourceAppName = from,
                             .createdAt = QDateTime::currentDateTimeUtc().addSecs(-60 * (minutes += 7 + minutes)),
                             .isPinned = isPinned};
    };
    store<ClipboardHistoryStore>(
        QList{copied(u"Could we meet on Monday at ten instead?"_s, text, u"Thunderbird"_s),
              copied(u"https://www.example.com/lisbon/museums"_s, url, u"Firefox"_s),
              copied(u"for photo in Path(\"Photos\").glob(\"*.jpg\"):"_s, code, u"Visual Studio Code"_s),
              copied(u"/home/maria/Documents/Budget 2027.ods"_s, filePath, u"Files"_s),
              copied(u"Order number 4711-0815"_s, text, u"Firefox"_s),
              copied(u"git commit --amend --no-edit"_s, code, u"Terminal"_s),
              copied(u"Two pounds of tomatoes, basil, mozzarella"_s, text, u"Signal"_s),
              copied(u"Maria Keller, 12 Harbor Street, Springfield"_s, text, u"Text Editor"_s, true)});
    start();
    // The three keys are held down together, as a shortcut needs it, until `release`.
    fingers.press({"Super_L", "Shift_L", "v"});
    fingers.release();
    ASSERT_TRUE(becomesActive(u"Clipboard History"_s));
    // All the items that were stored above, including the pinned one. Change the number together
    // with the list.
    ASSERT_TRUE(user.sees(u"8 items"_s));
    Picture().add(u"Clipboard History"_s).save(u"clipboard"_s);
}

TEST_F(Pictures, Memory)
{
    using enum MemoryCategory;
    // The type is spelled out because the compiler can't deduce it from the nested braces.
    store<UserMemoryStore>(QList<UserMemoryFact>{
        {.category = terminology, .content = u"Prefers 'GitHub' over 'github'"_s, .confidence = 0.6},
        {.category = preference, .content = u"Frequently uses 'Concise' rewrite style"_s, .confidence = 0.7},
        {.category = contactName, .content = u"Works with Ben at Harbor Books"_s, .confidence = 0.8},
        {.category = techStack, .content = u"Works with Python in Kate"_s, .confidence = 0.8},
        {.category = emailSignature, .content = u"Email signature: Best,\nMaria"_s, .confidence = 0.9},
        {.category = greeting, .content = u"Preferred greeting: Hi"_s, .confidence = 0.9}});
    // Both names are settings rather than stored facts, so they don't count in the "6 facts"
    // below.
    start({{u"userMemoryEnabled"_s, true}, {u"casualName"_s, u"Maria"_s}, {u"formalName"_s, u"Maria Keller"_s}});
    ASSERT_TRUE(user.openSettings(u"User Memory"_s));
    ASSERT_TRUE(user.click(u"View Memory"_s));
    ASSERT_TRUE(user.sees(u"6 facts"_s));
    Picture().add(u"User Memory"_s).save(u"memory"_s);
}

TEST_F(Pictures, Commands)
{
    start();
    ASSERT_TRUE(user.openSettings(u"Quick Actions"_s));
    ASSERT_TRUE(user.click(u"Custom Commands"_s));
    // Nothing here stores a command, so this one has to come with the program.
    ASSERT_TRUE(user.click(u"Make Shorter"_s));
    ASSERT_TRUE(user.sees(u"shorten this"_s));
    Picture().add(u"Custom Commands"_s).save(u"commands"_s);
}

TEST_F(Pictures, Explanation)
{
    // The first match wins here too. A follow-up prompt that repeats the earlier conversation
    // contains "explain this" as well, so the reply to the follow-up has to come first. The code
    // in the editor must not contain "with defaultdict", or the first explanation would already
    // get that reply.
    replies = {
        {"with defaultdict", uR"(`defaultdict(float)` starts each new customer at 0, so the check is gone.

```python
def totals(path):
    """Returns what each customer has paid."""
    paid = defaultdict(float)
    with open(path, newline="") as file:
        for row in csv.DictReader(file):
            paid[row["customer"]] += float(row["amount"])
    return paid
```)"_s},
        {"explain this", u"The function reads a CSV file and adds up the **amount** column for each customer."_s}};
    start();
    CodeEditor editor(uR"(def totals(path):
    """Returns what each customer has paid."""
    paid = {}
    with open(path, newline="") as file:
        for row in csv.DictReader(file):
            customer = row["customer"]
            if customer not in paid:
                paid[customer] = 0
            paid[customer] += float(row["amount"])
    return paid)"_s,
                      u"totals.py"_s);
    ASSERT_TRUE(editor.open(u"Geany"_s));
    // A failed assertion in `typeCommand` only leaves that method. This macro makes the test stop
    // too, instead of typing into whatever window is in front.
    ASSERT_NO_FATAL_FAILURE(typeCommand(u"explain this"_s));
    ASSERT_TRUE(becomesActive(u"Code Explanation"_s));
    // This resizes the window that's active at the moment, so it has to come after the wait for
    // the explanation's window.
    output(u"xdotool"_s, u"getactivewindow windowsize 1300 1300"_s.split(u' ')); // so that everything fits
    type(u"Rewrite it with defaultdict\r"_s);
    // Belongs to the reply with the new code. The window itself is already open before that, so
    // waiting for the window wouldn't be enough.
    ASSERT_TRUE(user.sees(u"Modified Code"_s));
    Picture().add(u"Code Explanation"_s).save(u"explanation"_s);
}

TEST_F(Pictures, Organizer)
{
    const QString folder = quorin.home() + u"/Downloads"_s;
    // These files and the screenshot get old before the copy of the boarding pass is written. Both
    // boarding passes have the same content, so they're duplicates, and writing them in two rounds
    // makes the copy the newer one.
    writeTree(folder, {{"Invoice 2041.pdf", "Total: $85"},
                       {"IMG_4471.jpg", "a photo"},
                       {"IMG_4472.jpg", "another photo"},
                       {"Boarding pass.pdf", "Lisbon"},
                       {"budget.csv", "Rent,900"}});
    // The screenshot needs real text in it, because the program asks the model about the text
    // that's visible there.
    QImage screenshot(700, 200, QImage::Format_RGB32);
    screenshot.fill(Qt::white);
    QPainter painter(&screenshot);
    painter.setFont({u"Inter"_s, 13});
    painter.drawText(20, 50, u"Train tickets from Berlin to Vienna"_s);
    painter.end();
    ASSERT_TRUE(screenshot.save(folder + u"/Screenshot from 2026-12-28 09-41-07.png"_s));
    makeOld(folder);
    writeTree(folder, {{"Boarding pass (1).pdf", "Lisbon"}}); // the newer file counts as the duplicate
    makeOld(folder);
    // The plan leaves out the screenshot and the copy of the boarding pass. Their changes come
    // from the program itself: a new name made from the first reply, and the duplicate.
    replies = {{"text visible in a screenshot", u"train-tickets-berlin-vienna"_s}, {"Root directory", uR"([
        {"op": "move", "source": "Invoice 2041.pdf", "destination": "Invoices", "reason": "An invoice"},
        {"op": "move", "source": "IMG_4471.jpg", "destination": "Photos", "reason": "A photo from a camera"},
        {"op": "move", "source": "IMG_4472.jpg", "destination": "Photos", "reason": "A photo from a camera"},
        {"op": "move", "source": "Boarding pass.pdf", "destination": "Travel", "reason": "A travel document"},
        {"op": "move", "source": "budget.csv", "destination": "Finances", "reason": "A budget"}])"_s}};
    start();
    ASSERT_TRUE(user.openSettings(u"Quick Actions"_s));
    ASSERT_TRUE(user.click(u"Organize Directory"_s));
    ASSERT_TRUE(becomesActive(u"Select a folder to organize"_s));
    type(u"Downloads\r"_s);
    // Five moves from the model's plan, the screenshot's new name, and the duplicate: 5 + 1 + 1 =
    // 7.
    ASSERT_TRUE(user.sees(u"7 proposed changes"_s));
    Picture().add(u"Organize Directory"_s).save(u"organizer"_s);
}

TEST_F(Pictures, Wizard)
{
    start();
    ASSERT_TRUE(user.openSettings(u"Quick Actions"_s));
    ASSERT_TRUE(user.click(u"Create Script"_s));
    // The wizard's window only opens after this notice is accepted.
    ASSERT_TRUE(user.click(u"I Understand"_s));
    ASSERT_TRUE(becomesActive(u"Create Script"_s));
    // The tab goes from the name to the description. There's no \r at the end, so nothing is sent
    // and the case needs no replies.
    type(u"Sort Photos\tRename the photos in a folder by the date they were taken."_s);
    // The keys arrive one after the other. The last words show that the text is complete.
    ASSERT_TRUE(user.sees(u"they were taken."_s));
    Picture().add(u"Create Script"_s).save(u"wizard"_s);
}
