/*
 * Decides from each key and the held modifiers whether text in the window may now be selected, no
 * longer is, or is being searched for.
 */
#include "platform/linux/activity/PossibleSelections.h"

#include "platform/linux/activity/CaretKeys.h"
#include "platform/linux/x11/X11Keyboard.h"

#include <algorithm>

void PossibleSelections::noteKey(quint32 window, quint8 key)
{
    if (!m_keyboard.affectsText(key) || m_keyboard.keepsSelection(key))
        return;
    const auto isOneOf = [&](const CaretKeys::Symbols& symbols) {
        return std::ranges::any_of(symbols, [&](quint32 symbol) { return m_keyboard.codes(symbol).contains(key); });
    };
    const CaretKeys& keys = CaretKeys::shared();
    const bool isControl = m_keyboard.isHeld({XKB_KEY_Control_L, XKB_KEY_Control_R});
    const bool isShift = m_keyboard.isHeld({XKB_KEY_Shift_L, XKB_KEY_Shift_R});
    // The group `searching` also contains Ctrl+A, which selects text but opens no search field.
    const bool isSearch = isControl ? isOneOf(keys.searching) && !isOneOf({XKB_KEY_a}) : isOneOf({XKB_KEY_F3});
    const bool selectsText =
        isControl ? isOneOf({XKB_KEY_a, XKB_KEY_z}) : isShift && (isOneOf(keys.toStart) || isOneOf(keys.toEnd));
    // While a search is open in this window, even a plain letter counts, as it may select a match.
    // Otherwise, a letter removes the entry, and Escape leaves it.
    if (isSearch || selectsText || m_searchWindow == window)
        note(window, std::chrono::steady_clock::now(), !isControl || !isOneOf({XKB_KEY_z}));
    else if (!isOneOf({XKB_KEY_Escape}))
        m_times.remove(window);
    if (isSearch)
        m_searchWindow = window;
    else if (m_searchWindow != window || isOneOf({XKB_KEY_Escape}))
        m_searchWindow.reset();
    // A separate flag, because `noteClick` resets `m_searchWindow` while further clicks may still
    // select the next match. It changes only with the next key that gets here.
    m_isSearching = m_searchWindow.has_value();
}
