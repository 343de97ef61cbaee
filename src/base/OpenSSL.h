#pragma once

#include <memory>
#include <QByteArray>

/// Adapts OpenSSL's C interface to C++ and Qt.
namespace OpenSSL {

/// Owns an OpenSSL object: `Owned<X509, X509_free>`.
template <typename T, auto free> struct Owned : std::unique_ptr<T, decltype(free)>
{
    explicit Owned(T* object) : std::unique_ptr<T, decltype(free)>(object, free) {}
};

inline const uchar* bytes(const QByteArray& array)
{
    return reinterpret_cast<const uchar*>(array.constData());
}

inline uchar* writableBytes(QByteArray& array)
{
    return reinterpret_cast<uchar*>(array.data());
}

} // namespace OpenSSL
