#pragma once

class QPainter;
class QTextBlock;

/// Draws the tinted box behind each piece of code within a line of text.
void paintInlineCode(QPainter& painter, const QTextBlock& block);
