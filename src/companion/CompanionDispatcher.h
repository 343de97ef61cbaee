#pragma once

#include "companion/CompanionAuditLog.h"
#include "companion/CompanionRoute.h"
#include "companion/devices/CompanionAuth.h"

/// Checks whether a request may use its route, passes it to the handler, and logs the response.
class CompanionDispatcher
{
public:
    CompanionDispatcher(QList<CompanionRoute> routes, CompanionPairedDevices& devices, CompanionAuditLog& auditLog);

    Task<CompanionHTTPResponse> dispatch(CompanionHTTPRequest request, bool mobileFeaturesActive, std::stop_token stop);

private:
    const QList<CompanionRoute> m_routes;
    CompanionPairedDevices& m_devices;
    CompanionAuditLog& m_auditLog;
    CompanionAuth m_auth;
};
