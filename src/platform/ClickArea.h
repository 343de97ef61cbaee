#pragma once

class QRegion;
class QWindow;

/// Makes only this part of one of Quorin's windows react to clicks. Everywhere else, clicks go to whatever is below.
void acceptClicksOnlyIn(const QRegion& part, QWindow& window);
