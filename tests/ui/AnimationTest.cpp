/*
 * Compares pictures of a window before and during each kind of animation, first with the desktop's
 * animations on and then off.
 */
#include "ui/Animation.h"

#include "support/Await.h"
#include "support/ScriptedDesktop.h"
#include "ui/labels/SymbolView.h"

#include <gtest/gtest.h>

TEST(AnimationTest, MovesOnlyIfTheUserWantsAnimations)
{
    // install() takes the ownership, so the test keeps a plain pointer to change the setting
    // later.
    auto* const desktop = new ScriptedDesktop;
    Desktop::install(std::unique_ptr<Desktop>(desktop));
    QWidget window;
    window.resize(40, 40);
    SymbolView symbol(Symbol::microphone);
    symbol.setParent(&window);
    const QImage still = window.grab().toImage();
    const auto isMoving = [&] { return window.grab().toImage() != still; };
    for (const auto kind : {Animation::Kind::pulse, Animation::Kind::fade, Animation::Kind::bounce}) {
        new Animation(kind, &symbol); // replaces the last one
        desktop->hasAnimations = true;
        window.show();
        EXPECT_TRUE(waitUntil(isMoving)) << int(kind);
        window.hide();
        // Changed while the window is hidden, so that the next show() has to respect it.
        desktop->hasAnimations = false;
        window.show();
        // A single picture could match by chance in mid-movement.
        EXPECT_TRUE(staysSo([&] { return !isMoving(); }, 100ms)) << int(kind);
        window.hide();
    }
}
