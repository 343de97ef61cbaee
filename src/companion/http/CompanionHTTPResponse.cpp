/*
 * Builds the answers that handlers return and turns their status and headers into bytes. A
 * response has either a complete body or a stream function, and `head` derives the framing from
 * that choice. The connection sends the head and the body together, then runs the stream if there
 * is one.
 */
#include "companion/http/CompanionHTTPResponse.h"

#include "base/Json.h"

using namespace Qt::StringLiterals;

namespace {

constexpr std::pair<int, const char*> reasons[] = {
    {200, "OK"},
    {201, "Created"},
    {204, "No Content"},
    {400, "Bad Request"},
    {401, "Unauthorized"},
    {403, "Forbidden"},
    {404, "Not Found"},
    {405, "Method Not Allowed"},
    {408, "Request Timeout"},
    {409, "Conflict"},
    {413, "Payload Too Large"},
    {415, "Unsupported Media Type"},
    {422, "Unprocessable Content"},
    {429, "Too Many Requests"},
    {500, "Internal Server Error"},
    {501, "Not Implemented"},
    {502, "Bad Gateway"},
    {503, "Service Unavailable"},
    {504, "Gateway Timeout"},
};

/// Empty for codes that aren't in `reasons`. HTTP allows a status line without a reason.
const char* reason(int status)
{
    const auto found = std::ranges::find(reasons, status, &std::pair<int, const char*>::first);
    return found == std::end(reasons) ? "" : found->second;
}

} // namespace

CompanionHTTPResponse CompanionHTTPResponse::json(const QJsonObject& members, int status)
{
    return {.status = status, .headers = {{"Content-Type", "application/json"}}, .body = Json::compact(members)};
}

CompanionHTTPResponse CompanionHTTPResponse::refusal(int status, const QString& code, const QString& detail)
{
    return json({{u"error"_s, code}, {u"detail"_s, detail}}, status);
}

CompanionHTTPResponse CompanionHTTPResponse::badRequest(const QString& detail)
{
    return refusal(400, u"bad_request"_s, detail);
}

CompanionHTTPResponse CompanionHTTPResponse::frames(Stream stream)
{
    return {.headers = {{"Content-Type", "application/x-ndjson"}}, .stream = std::move(stream)};
}

QByteArray CompanionHTTPResponse::frame(const QJsonObject& members)
{
    // The newline marks the end of a frame, so the JSON itself must stay on one line.
    return Json::compact(members) + '\n';
}

QByteArray CompanionHTTPResponse::head() const
{
    // Works on a copy, so that calling `head` doesn't change the response. The inserts below
    // replace values that a handler has set under the same names.
    QMap<QByteArray, QByteArray> fields = headers;
    fields.insert("Connection", "close");
    // The length of a stream isn't known in advance, so the peer recognizes its end by the closed
    // connection. An empty body still gets a length of 0.
    if (!stream)
        fields.insert("Content-Length", QByteArray::number(body.size()));
    // For a status without a reason, such as 299, the line is "HTTP/1.1 299 ", with the space
    // kept.
    QByteArray text = "HTTP/1.1 " + QByteArray::number(status) + ' ' + reason(status) + "\r\n";
    for (const auto [name, value] : fields.asKeyValueRange())
        text += name + ": " + value + "\r\n";
    return text + "\r\n";
}
