#include "knowledge/index/Embedding.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numeric>

namespace {
/// Faster than `inner_product`, because the additions can happen in any order and don't have to wait for each other.
double dotProduct(const QList<float>& a, const QList<float>& b)
{
    return std::transform_reduce(a.begin(), a.end(), b.begin(), 0.0, std::plus(),
                                 [](double x, double y) { return x * y; });
}

/// JSON can't express infinity, so a number that is too large becomes the largest possible one.
float withSinglePrecision(double value)
{
    constexpr double limit = std::numeric_limits<float>::max();
    return float(std::clamp(value, -limit, limit));
}
} // namespace

Embedding::Embedding(std::span<const double> values) : m_values(qsizetype(values.size()))
{
    std::ranges::transform(values, m_values.begin(), withSinglePrecision);
    m_norm = std::sqrt(dotProduct(m_values, m_values));
}

double Embedding::cosineSimilarity(const Embedding& other) const
{
    const double norms = m_norm * other.m_norm;
    if (dimension() != other.dimension() || !std::isnormal(norms))
        return 0;
    return dotProduct(m_values, other.m_values) / norms;
}
