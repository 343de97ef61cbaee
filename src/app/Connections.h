#pragma once

class AudioManager;
class UpdateChecker;

/// Connects the signals of all areas, and gives each area the functions that it needs from higher ones. To find out who
/// handles a signal, look here.
void connectAreas(AudioManager& audioManager);

/// Shows a badge on the tray icon when an update is available.
void connectUpdates(UpdateChecker& checker);
