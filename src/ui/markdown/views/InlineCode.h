#pragma once

class QPainter;
class QTextBlock;

/// Draws the soft box behind each piece of code in a line of text.
void paintInlineCode(QPainter& painter, const QTextBlock& block);
