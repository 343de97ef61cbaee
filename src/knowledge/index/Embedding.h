#pragma once

#include <vector>

/// The meaning of text as a vector, exactly as the model returned it.
class Embedding
{
public:
    explicit Embedding(std::vector<double> values = {});

    const std::vector<double>& values() const { return m_values; }
    int dimension() const { return int(m_values.size()); }

    /// From -1 to 1. Returns 0 if the vectors have different lengths, or if all values of one are 0.
    double cosineSimilarity(const Embedding& other) const;

    bool operator==(const Embedding&) const = default;

private:
    std::vector<double> m_values;
    double m_norm; ///< stored, so that a search only reads each vector once
};
