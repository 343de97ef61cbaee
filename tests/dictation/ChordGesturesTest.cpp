#include "dictation/ChordGestures.h"

#include <gtest/gtest.h>

namespace {
/// "hs" stands for the hold key and Shift, "o" for option, "c" for control.
HeldKeys held(std::string_view keys)
{
    const auto has = [&](char key) { return keys.find(key) != keys.npos; };
    return {.hold = has('h'), .shift = has('s'), .control = has('c'), .option = has('o')};
}
} // namespace

TEST(ChordGesturesTest, EachGestureComesOnceWhateverTheOrderOfTheKeys)
{
    using enum Gesture;
    const struct
    {
        const char* name;
        std::vector<std::pair<const char*, Gesture>> steps;
    } cases[] = {
        {"the hold key alone", {{"h", none}, {"", none}}},
        {"shift first", {{"s", none}, {"hs", dictate}, {"h", none}, {"hs", none}, {"", none}, {"s", none}}},
        {"shift second", {{"h", none}, {"hs", dictate}, {"hsc", typeCommand}}},
        {"again", {{"hs", dictate}, {"", none}, {"hs", dictate}}},
        {"control wins", {{"sc", none}, {"hsc", typeCommand}, {"hc", none}, {"hsc", none}}},
        {"control, then shift", {{"hc", typeCommand}, {"hsc", dictate}}},
        {"option", {{"h", none}, {"ho", rewrite}, {"h", none}, {"ho", rewrite}}},
        {"option first", {{"o", none}, {"ho", rewrite}}},
        {"shift wins over option", {{"so", none}, {"hso", dictate}}},
    };
    for (const auto& [name, steps] : cases) {
        ChordGestures gestures;
        for (const auto& [keys, gesture] : steps)
            EXPECT_EQ(gestures.update(held(keys), false), gesture) << name << ": " << keys;
    }
}

TEST(ChordGesturesTest, KeysPressedWhileBusyMeanNothingLater)
{
    ChordGestures gestures;
    EXPECT_EQ(gestures.update(held("hs"), true), Gesture::none);
    EXPECT_EQ(gestures.update(held("hs"), false), Gesture::none);
    EXPECT_EQ(gestures.update(held("h"), false), Gesture::none);
}
