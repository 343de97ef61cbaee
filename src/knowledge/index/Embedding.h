#pragma once

#include <QList>
#include <span>

/// The meaning of text as a vector. Models calculate with 32 bits, so this has the precision of their numbers.
class Embedding
{
public:
    explicit Embedding(std::span<const double> values = {});

    const QList<float>& values() const { return m_values; }
    int dimension() const { return int(m_values.size()); }

    /// From -1 to 1. Returns 0 if the vectors have different lengths, or if all values of one are 0.
    double cosineSimilarity(const Embedding& other) const;

    bool operator==(const Embedding&) const = default;

private:
    QList<float> m_values; ///< shared by all copies, because many chunks have the same text
    double m_norm;         ///< stored, so that a search only reads each vector once
};
