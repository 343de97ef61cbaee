#pragma once

class QRegion;
class QWindow;

/// Has only this part of one of Quorin's windows take clicks. All others reach what lies below it.
void takeClicksOnlyIn(const QRegion& part, QWindow& window);
