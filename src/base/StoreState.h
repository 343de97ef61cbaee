#pragma once

/// Whether a store can read and save its data. `storage` determines this, and `ui` shows it.
enum class StoreState {
    fine,
    locked,      ///< its key is in a keyring that is locked or doesn't answer, so nothing is read or saved
    keyDamaged,  ///< the key or the file of secrets is damaged, and unlocking won't help, so nothing is read or saved
    keyNotSaved, ///< its new key wasn't saved, usually because the user declined to create or unlock a keyring
    unreadable,  ///< its file can't be read
    otherKey,    ///< some entries need a different key, which isn't in any keyring on this computer
    incomplete,  ///< some entries are damaged and missing, but all others are there
    notSaving,   ///< changes are only in memory, usually because the disk is full
};
