#pragma once

/// Whether a store has what it shows on the disk, and shows what it has there. `storage` tells it, `ui` shows it.
enum class StoreState {
    fine,
    locked,      ///< its key lies in a keyring that is locked or doesn't answer: nothing is read or saved
    keyDamaged,  ///< the key or the file of secrets is damaged, and unlocking won't help: nothing is read or saved
    keyNotSaved, ///< its new key wasn't stored, usually because the user declined to create or unlock a keyring
    unreadable,  ///< its file can't be read
    otherKey,    ///< some entries need another key than the present one, which no keyring here has
    incomplete,  ///< some entries are damaged and missing; the others are all there
    notSaving,   ///< changes are in memory only, usually because the disk is full
};
