#pragma once

class AudioManager;

/// Connects the areas' signals and hands each area the functions it needs of higher ones. Whoever wonders who listens
/// looks here.
void connectAreas(AudioManager& audioManager);
