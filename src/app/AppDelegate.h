#pragma once

/// Composes everything, starts it and ends it.
class AppDelegate
{
};
