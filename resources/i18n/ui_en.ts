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
<message id="common.retry"><source>Ask again</source><translation>Ask again</translation></message>
<message id="common.save"><source>Save</source><translation>Save</translation></message>
<message id="common.submit"><source>Submit</source><translation>Submit</translation></message>
<message id="common.tryAgain"><source>Try Again</source><translation>Try Again</translation></message>
<message id="privacy.otherServer"><source>Your Ollama runs on %1. With privacy mode on, these texts still go there.</source><translation>Your Ollama runs on %1. With privacy mode on, these texts still go there.</translation></message>
<message id="loading.almostThere"><source>Almost there…</source><translation>Almost there…</translation></message>
<message id="loading.reading"><source>The model first reads all that it needs to know, %1 characters. Without a graphics card that can take minutes.</source><translation>The model first reads all that it needs to know, %1 characters. Without a graphics card that can take minutes.</translation></message>
<message id="loading.stillWorking"><source>Still working on it…</source><translation>Still working on it…</translation></message>
<message id="loading.takingAWhile"><source>This is taking a while…</source><translation>This is taking a while…</translation></message>
<message id="store.incomplete"><source>Some entries are damaged and missing here. What is left of them lies in %1. “Remove” moves it to the trash.</source><translation>Some entries are damaged and missing here. What is left of them lies in %1. “Remove” moves it to the trash.</translation></message>
<message id="store.keyDamaged"><source>The key is damaged, so earlier entries are hidden and new ones aren't saved. Restore secrets.json in %1, or your keyring, from a backup.</source><translation>The key is damaged, so earlier entries are hidden and new ones aren't saved. Restore secrets.json in %1, or your keyring, from a backup.</translation></message>
<message id="store.keyNotSaved"><source>Changes aren't saved, because their key couldn't be stored. Try again, and create or unlock your keyring when asked. If nothing asks, check that %1 can be written.</source><translation>Changes aren't saved, because their key couldn't be stored. Try again, and create or unlock your keyring when asked. If nothing asks, check that %1 can be written.</translation></message>
<message id="store.locked"><source>Unlock your keyring: until then earlier entries are hidden and new ones aren't saved.</source><translation>Unlock your keyring: until then earlier entries are hidden and new ones aren't saved.</translation></message>
<message id="store.notSaving"><source>Changes can't be saved and will be lost when Quorin quits. Check that the disk isn't full.</source><translation>Changes can't be saved and will be lost when Quorin quits. Check that the disk isn't full.</translation></message>
<message id="store.otherKey"><source>Some entries belong to a key that isn't in any open keyring, and are hidden. “Remove” does without them until their key is back.</source><translation>Some entries belong to a key that isn't in any open keyring, and are hidden. “Remove” does without them until their key is back.</translation></message>
<message id="store.unreadable"><source>Earlier entries can't be read. Check the free space and your rights in %1.</source><translation>Earlier entries can't be read. Check the free space and your rights in %1.</translation></message>
<message id="table.checked"><source>%1 (checked)</source><translation>%1 (checked)</translation></message>
<message id="table.unchecked"><source>%1 (not checked)</source><translation>%1 (not checked)</translation></message>
</context>
</TS>
