/*
 * Replays short histories of held keys and checks which gesture, if any, is reported at each
 * point. A string such as "hs" is turned into a HeldKeys snapshot and passed to update(), while
 * "!" goes to interrupt(), which returns nothing that is checked. The state carries over between
 * the steps of a case, so their order matters.
 */
#include "dictation/ChordGestures.h"

#include <gtest/gtest.h>

namespace {
/// "h" is the hold key, "s" is Shift, "a" is Alt, and "c" is Control.
HeldKeys held(std::string_view keys)
{
    // The order of the letters doesn't matter, and an empty string means that all four keys are
    // up.
    const auto has = [&](char key) { return keys.find(key) != keys.npos; };
    return {.hold = has('h'), .shift = has('s'), .control = has('c'), .alt = has('a')};
}
} // namespace

TEST(ChordGesturesTest, DistinguishesGesturesFromShortcuts)
{
    using enum KeyWatcher::Chord;
    constexpr std::nullopt_t none = std::nullopt;
    // Dictation is expected while the keys are still down, but typeCommand and rewrite only once
    // all of them are up. Letting go of the hold key allows a second dictation (h, hs, s, hs),
    // whereas letting go of Shift alone doesn't (hs, h, hs).
    const struct
    {
        const char* name;
        // The none beside "!" is a filler that is never compared.
        std::vector<std::pair<std::string_view, std::optional<KeyWatcher::Chord>>> steps; ///< "!" is any other key
    } cases[] = {
        {"the hold key alone", {{"h", none}, {"", none}}},
        {"shift first", {{"s", none}, {"hs", dictate}, {"h", none}, {"hs", none}, {"s", none}, {"", none}}},
        {"shift second, twice", {{"h", none}, {"hs", dictate}, {"s", none}, {"hs", dictate}}},
        {"after a capital", {{"s", none}, {"!", none}, {"hs", dictate}}},
        {"selecting words", {{"hs", dictate}, {"!", none}, {"!", none}, {"h", none}, {"hs", none}, {"", none}}},
        {"moving, then selecting", {{"h", none}, {"!", none}, {"hs", none}, {"", none}, {"hs", dictate}}},
        {"typing on after a dictation", {{"hs", dictate}, {"s", none}, {"!", none}}},
        {"a third modifier", {{"hs", dictate}, {"hsa", none}, {"ha", none}, {"", none}}},
        {"control", {{"h", none}, {"hc", none}, {"h", none}, {"", typeCommand}, {"s", none}, {"", none}}},
        {"control wins", {{"sc", none}, {"hsc", none}, {"hc", none}, {"", typeCommand}}},
        {"control, then shift", {{"hc", none}, {"hsc", none}, {"", none}}},
        {"a key whose release was missed",
         {{"a", none}, {"ha", none}, {"hsa", dictate}, {"a", none}, {"hsa", dictate}}},
        {"alt", {{"a", none}, {"ha", none}, {"a", none}, {"", rewrite}}},
        {"opening a terminal", {{"ha", none}, {"!", none}, {"", none}}},
        {"switching windows", {{"ha", none}, {"a", none}, {"!", none}, {"", none}}},
        {"shift wins over alt", {{"sa", none}, {"hsa", dictate}, {"", none}}},
    };
    for (const auto& [name, steps] : cases) {
        // A new object for each case keeps a half-finished chord from leaking into the next one.
        ChordGestures gestures;
        for (const auto& [keys, gesture] : steps) {
            if (keys == "!")
                gestures.interrupt();
            else
                EXPECT_EQ(gestures.update(held(keys)), gesture) << name << ": " << keys;
        }
    }
}
