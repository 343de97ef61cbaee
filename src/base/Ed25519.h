#pragma once

#include <QByteArray>

/// Signatures with raw keys. Functions that take a private key throw an Error if it isn't valid.
namespace Ed25519 {
constexpr qsizetype keySize = 32;

QByteArray newPrivateKey();
QByteArray publicKey(const QByteArray& privateKey);
QByteArray sign(const QByteArray& message, const QByteArray& privateKey);
bool verify(const QByteArray& message, const QByteArray& signature, const QByteArray& publicKey);
} // namespace Ed25519
