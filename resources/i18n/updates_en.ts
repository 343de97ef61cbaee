<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context><name></name>
<message id="settings.system.checkForUpdates"><source>Check Now</source><translation>Check Now</translation></message>
<message id="settings.system.checkingForUpdates"><source>Checking…</source><translation>Checking…</translation></message>
<message id="settings.system.upToDateMessage"><source>Quorin %1 is the latest version.</source><translation>Quorin %1 is the latest version.</translation></message>
<message id="settings.system.upToDateTitle"><source>You're Up to Date</source><translation>You're Up to Date</translation></message>
<message id="settings.system.updateCheckFailedTitle"><source>Couldn't Check for Updates</source><translation>Couldn't Check for Updates</translation></message>
<message id="update.available.title"><source>Update Available</source><translation>Update Available</translation></message>
<message id="update.button.download"><source>Download</source><translation>Download</translation></message>
<message id="update.button.skip"><source>Skip This Version</source><translation>Skip This Version</translation></message>
<message id="update.button.whatsNew"><source>What's New</source><translation>What's New</translation></message>
<message id="update.downloadFailed"><source>Couldn't Download the Update</source><translation>Couldn't Download the Update</translation></message>
<message id="update.error.badFileName"><source>The update's address doesn't include a file name.</source><translation>The update's address doesn't include a file name.</translation></message>
<message id="update.error.invalidResponse"><source>Invalid response from update server</source><translation>Invalid response from update server</translation></message>
<message id="update.error.noSite"><source>Quorin was built without a website for updates. To update it, download the new source code, quit Quorin, and run ./run in the new folder.</source><translation>Quorin was built without a website for updates. To update it, download the new source code, quit Quorin, and run ./run in the new folder.</translation></message>
<message id="update.error.notEncrypted"><source>The update's address doesn't use HTTPS.</source><translation>The update's address doesn't use HTTPS.</translation></message>
<message id="update.error.serverError"><source>Update server unavailable</source><translation>Update server unavailable</translation></message>
<message id="update.error.wrongSignature"><source>The package doesn't match its signature, so Quorin deleted it.</source><translation>The package doesn't match its signature, so Quorin deleted it.</translation></message>
<message id="update.installed.message"><source>Quit Quorin and start it again to use the new version.</source><translation>Quit Quorin and start it again to use the new version.</translation></message>
<message id="update.installed.title"><source>Update Installed</source><translation>Update Installed</translation></message>
<message id="update.required.message"><source>&#10;&#10;Your version is no longer supported, so this update is required.</source><translation>&#10;&#10;Your version is no longer supported, so this update is required.</translation></message>
<message id="update.saved.message"><source>The package is genuine, but no program on this computer can open it. To install it yourself, use this command:&#10;&#10;sudo apt install '%1'</source><translation>The package is genuine, but no program on this computer can open it. To install it yourself, use this command:&#10;&#10;sudo apt install '%1'</translation></message>
<message id="update.saved.title"><source>Update Downloaded</source><translation>Update Downloaded</translation></message>
<message id="update.unverified.message"><source>Quorin can't verify who made this package, so it wasn't opened. If you trust its source, you can install it with this command:&#10;&#10;sudo apt install '%1'</source><translation>Quorin can't verify who made this package, so it wasn't opened. If you trust its source, you can install it with this command:&#10;&#10;sudo apt install '%1'</translation></message>
<message id="update.unverified.title"><source>Unverified Update Downloaded</source><translation>Unverified Update Downloaded</translation></message>
<message id="update.versionAvailable"><source>Version %1 is available. You have %2.</source><translation>Version %1 is available. You have %2.</translation></message>
</context>
</TS>
