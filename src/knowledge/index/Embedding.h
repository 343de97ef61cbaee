#pragma once

#include <vector>

/// The meaning of a text as a vector, exactly as the model gave it.
class Embedding
{
public:
    explicit Embedding(std::vector<double> values = {});

    const std::vector<double>& values() const { return m_values; }
    int dimension() const { return int(m_values.size()); }

    /// From -1 to 1; 0 for vectors of different lengths and for one without a direction.
    double cosineSimilarity(const Embedding& other) const;

    bool operator==(const Embedding&) const = default;

private:
    std::vector<double> m_values;
    double m_norm; ///< kept, so that a search reads each vector once
};
