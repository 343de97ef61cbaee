/*
 * Tells the receiver of a log line how the line is meant, so that it can present it accordingly.
 */
#pragma once

enum class GenerationLogStyle { normal, success, warning, error };
