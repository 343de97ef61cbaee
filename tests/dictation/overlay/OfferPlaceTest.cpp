/*
 * Checks where placeForOffer puts a card for a given frame of the active window, which it reads
 * from the scripted workspace.
 */
#include "dictation/overlay/OfferPlace.h"

#include "support/Installed.h"
#include "support/ScriptedWorkspace.h"

#include <gtest/gtest.h>
#include <QWidget>

TEST(OfferPlaceTest, AvoidsTheActiveWindowIfPossible)
{
    auto* const workspace = install<Workspace, ScriptedWorkspace>();
    workspace->frontmost = Application{.window = 1};
    QWidget card;
    card.setFixedSize(400, 80);
    const QRect room(0, 0, 1920, 1080);
    // Centred at the top: the room's centre is at x = 959, as its last column is 1919, and 959 -
    // 200 = 759.
    const QPoint usual(759, 8);
    const struct
    {
        const char* name;
        QRect window;
        // A window in the middle leaves the usual place free, so both are true.
        bool hasRoom, staysAtTop;
    } cases[] = {
        {"at the top", {400, 0, 1000, 600}, true, false},         {"on the right", {960, 0, 960, 1080}, true, false},
        {"in the middle", {600, 400, 600, 300}, true, true},      {"maximized", room, false, true},
        {"nearly maximized", {100, 60, 1700, 1000}, false, true},
    };
    for (const auto& [name, window, hasRoom, staysAtTop] : cases) {
        workspace->frame = window;
        const QPoint place = placeForOffer(card, room).value();
        EXPECT_EQ(!QRect(place, card.size()).intersects(window), hasRoom) << name;
        EXPECT_EQ(place == usual, staysAtTop) << name << place.x() << ' ' << place.y();
        // A card that has moved must stay within 40 pixels of the window.
        EXPECT_TRUE(QRect(place, card.size()).intersects(window.adjusted(-40, -40, 40, 40)) || staysAtTop) << name;
    }
}
