#pragma once

class AudioManager;
class UpdateChecker;

/// Connects the areas' signals and hands each area the functions it needs of higher ones. Whoever wonders who listens
/// looks here.
void connectAreas(AudioManager& audioManager);

/// The part of that which gives the tray icon its badge.
void connectUpdates(UpdateChecker& checker);
