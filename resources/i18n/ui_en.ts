<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context><name></name>
<message id="common.add"><source>Add</source><translation>Add</translation></message>
<message id="common.busy"><source>Working</source><translation>Working</translation></message>
<message id="common.cancel"><source>Cancel</source><translation>Cancel</translation></message>
<message id="common.continue"><source>Continue</source><translation>Continue</translation></message>
<message id="common.copied"><source>Copied</source><translation>Copied</translation></message>
<message id="common.copy"><source>Copy</source><translation>Copy</translation></message>
<message id="common.done"><source>Done</source><translation>Done</translation></message>
<message id="common.moreActions"><source>More Actions</source><translation>More Actions</translation></message>
<message id="common.na"><source>Not available</source><translation>Not available</translation></message>
<message id="common.ok"><source>OK</source><translation>OK</translation></message>
<message id="common.remove"><source>Remove</source><translation>Remove</translation></message>
<message id="common.retry"><source>Ask Again</source><translation>Ask Again</translation></message>
<message id="common.save"><source>Save</source><translation>Save</translation></message>
<message id="common.submit"><source>Submit</source><translation>Submit</translation></message>
<message id="common.tryAgain"><source>Try Again</source><translation>Try Again</translation></message>
<message id="privacy.otherServer"><source>Your Ollama runs on %1, so this text is sent there even in privacy mode.</source><translation>Your Ollama runs on %1, so this text is sent there even in privacy mode.</translation></message>
<message id="loading.almostThere"><source>Almost there…</source><translation>Almost there…</translation></message>
<message id="loading.chat"><source>Ollama is still writing an answer in the chat.</source><translation>Ollama is still writing an answer in the chat.</translation></message>
<message id="loading.limit"><source>%1 is overloaded, or you've reached your limit. Quorin will try again within a minute.</source><translation>%1 is overloaded, or you've reached your limit. Quorin will try again within a minute.</translation></message>
<message id="loading.otherRequest"><source>Ollama is still working on another request.</source><translation>Ollama is still working on another request.</translation></message>
<message id="loading.reading"><source>The model has to read %1 characters before it can answer. Without a graphics card, that can take several minutes.</source><translation>The model has to read %1 characters before it can answer. Without a graphics card, that can take several minutes.</translation></message>
<message id="loading.stillWorking"><source>Still working on it…</source><translation>Still working on it…</translation></message>
<message id="loading.takingAWhile"><source>This is taking a while…</source><translation>This is taking a while…</translation></message>
<message id="store.incomplete"><source>Some entries are damaged and can't be shown. What's left of them is in %1. Click “Remove” to move it to the trash.</source><translation>Some entries are damaged and can't be shown. What's left of them is in %1. Click “Remove” to move it to the trash.</translation></message>
<message id="store.keyDamaged"><source>The encryption key is damaged, so earlier entries are hidden and new ones aren't saved. Restore secrets.json in %1, or your keyring, from a backup.</source><translation>The encryption key is damaged, so earlier entries are hidden and new ones aren't saved. Restore secrets.json in %1, or your keyring, from a backup.</translation></message>
<message id="store.keyNotSaved"><source>Changes aren't saved because their encryption key couldn't be stored. Try again, and create or unlock your keyring when asked. If you aren't asked, make sure Quorin can write to %1.</source><translation>Changes aren't saved because their encryption key couldn't be stored. Try again, and create or unlock your keyring when asked. If you aren't asked, make sure Quorin can write to %1.</translation></message>
<message id="store.locked"><source>Unlock your keyring to see earlier entries. Until then, new ones won't be saved.</source><translation>Unlock your keyring to see earlier entries. Until then, new ones won't be saved.</translation></message>
<message id="store.notSaving"><source>Changes can't be saved and will be lost when Quorin quits. Make sure the disk isn't full.</source><translation>Changes can't be saved and will be lost when Quorin quits. Make sure the disk isn't full.</translation></message>
<message id="store.otherKey"><source>Some entries are hidden because their encryption key isn't in any unlocked keyring. Click “Remove” to go on without them until the key is back.</source><translation>Some entries are hidden because their encryption key isn't in any unlocked keyring. Click “Remove” to go on without them until the key is back.</translation></message>
<message id="store.unreadable"><source>Earlier entries can't be read. Make sure the disk isn't full and you have access to %1.</source><translation>Earlier entries can't be read. Make sure the disk isn't full and you have access to %1.</translation></message>
<message id="table.checked"><source>%1 (checked)</source><translation>%1 (checked)</translation></message>
<message id="table.unchecked"><source>%1 (not checked)</source><translation>%1 (not checked)</translation></message>
</context>
</TS>
