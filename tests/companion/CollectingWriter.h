#pragma once

#include "companion/http/CompanionResponseWriter.h"

/// A client that always accepts all data immediately.
struct CollectingWriter final : CompanionResponseWriter
{
    QByteArray written;

    Task<bool> write(QByteArray data) override
    {
        enqueue(data);
        co_return true;
    }
    void enqueue(const QByteArray& data) override { written += data; }
    void close() override {}
};
