#include "knowledge/index/Embedding.h"

#include <cmath>
#include <numeric>

namespace {
/// Faster than `inner_product`, because the additions can happen in any order and don't have to wait for each other.
double dotProduct(const std::vector<double>& a, const std::vector<double>& b)
{
    return std::transform_reduce(a.begin(), a.end(), b.begin(), 0.0);
}
} // namespace

Embedding::Embedding(std::vector<double> values)
    : m_values(std::move(values)), m_norm(std::sqrt(dotProduct(m_values, m_values)))
{
}

double Embedding::cosineSimilarity(const Embedding& other) const
{
    const double norms = m_norm * other.m_norm;
    if (dimension() != other.dimension() || !std::isnormal(norms))
        return 0;
    return dotProduct(m_values, other.m_values) / norms;
}
