<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context><name></name>
<message id="generators.backend.notChecked"><source>The backend has not been checked, because %1 is not installed.</source><translation>The backend has not been checked, because %1 is not installed.</translation></message>
<message id="generators.noRegistry"><source>The project has not been checked, because the package registry could not be reached.</source><translation>The project has not been checked, because the package registry could not be reached.</translation></message>
<message id="generators.scripts.checkWouldRun"><source>The script has not been checked, because the check would run some of its code, such as a BEGIN block.</source><translation>The script has not been checked, because the check would run some of its code, such as a BEGIN block.</translation></message>
<message id="generators.scripts.nodeRequired"><source>Node.js is required to run this script. Install Node.js using nvm (recommended) or Homebrew. See README.md for installation instructions.</source><translation>Node.js is required to run this script. Install Node.js using nvm (recommended) or Homebrew. See README.md for installation instructions.</translation></message>
<message id="generators.scripts.notChecked"><source>The script has not been checked, because %1 is not installed.</source><translation>The script has not been checked, because %1 is not installed.</translation></message>
<message id="generators.scripts.powerShellRequired"><source>PowerShell 7+ (pwsh) is required to run this script. Install PowerShell using Homebrew (macOS) or from GitHub releases. See README.md for installation instructions.</source><translation>PowerShell 7+ (pwsh) is required to run this script. Install PowerShell using Homebrew (macOS) or from GitHub releases. See README.md for installation instructions.</translation></message>
</context>
</TS>
