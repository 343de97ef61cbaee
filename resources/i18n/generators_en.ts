<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context><name></name>
<message id="generators.backend.notChecked"><source>The backend has not been checked, because %1 is not installed.</source><translation>The backend has not been checked, because %1 is not installed.</translation></message>
<message id="generators.noRegistry"><source>The project has not been checked, because the package registry could not be reached.</source><translation>The project has not been checked, because the package registry could not be reached.</translation></message>
<message id="generators.mobile.badBundleId"><source>"%1" can't be a bundle identifier. It may hold letters, digits, "_" and "-", with single dots between its parts.</source><translation>"%1" can't be a bundle identifier. It may hold letters, digits, "_" and "-", with single dots between its parts.</translation></message>
<message id="generators.reactNative.folderTaken"><source>%1 exists and is no project that Quorin made. Choose another folder or another name for the app.</source><translation>%1 exists and is no project that Quorin made. Choose another folder or another name for the app.</translation></message>
<message id="generators.reactNative.initializationFailed"><source>Failed to initialize React Native project: %1</source><translation>Failed to initialize React Native project: %1</translation></message>
<message id="generators.reactNative.nodeRequired"><source>Node.js is required to create React Native projects. Please install Node.js from https://nodejs.org and ensure 'npx' is in your PATH.</source><translation>Node.js is required to create React Native projects. Please install Node.js from https://nodejs.org and ensure 'npx' is in your PATH.</translation></message>
<message id="generators.reactNative.timedOut"><source>Its tool did not finish in time. Check the connection to the npm registry.</source><translation>Its tool did not finish in time. Check the connection to the npm registry.</translation></message>
<message id="generators.scripts.checkWouldRun"><source>The script has not been checked, because the check would run some of its code, such as a BEGIN block.</source><translation>The script has not been checked, because the check would run some of its code, such as a BEGIN block.</translation></message>
<message id="generators.scripts.nodeRequired"><source>Node.js is required to run this script. Install Node.js using nvm (recommended) or Homebrew. See README.md for installation instructions.</source><translation>Node.js is required to run this script. Install Node.js using nvm (recommended) or Homebrew. See README.md for installation instructions.</translation></message>
<message id="generators.scripts.notChecked"><source>The script has not been checked, because %1 is not installed.</source><translation>The script has not been checked, because %1 is not installed.</translation></message>
<message id="generators.scripts.powerShellRequired"><source>PowerShell 7+ (pwsh) is required to run this script. Install PowerShell using Homebrew (macOS) or from GitHub releases. See README.md for installation instructions.</source><translation>PowerShell 7+ (pwsh) is required to run this script. Install PowerShell using Homebrew (macOS) or from GitHub releases. See README.md for installation instructions.</translation></message>
</context>
</TS>
