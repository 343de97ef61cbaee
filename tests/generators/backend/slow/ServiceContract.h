/*
 * Lists requests to a generated service in the order in which they are sent, with the status and
 * the part of the response that each must get. RunningService::expect walks through a list,
 * comparing objects by their expected keys, arrays item by item, and errors by the words in their
 * message. The lists build on each other: IDs count from 1 in an empty database, and afterRestart,
 * otherSide and pages expect the records that the list before them left. Adding, removing or
 * moving a request can therefore change what later ones must expect.
 */
#pragma once

#include "RunningService.h"

/// How every service with the authors and books of examples/backend-entities.json responds, starting with an empty
/// database.
namespace ServiceContract {
// Has 1,048,576 bytes. A title of this length must be accepted, but a name eleven times as long
// (11,534,336 bytes) must be refused with 413. It stands above the lists because they are built
// from it when the program starts.
inline const QByteArray megabyte(1 << 20, 'x');

// Leaves author 1 with favorites [1], and books 1 and 3. Later requests reveal whether a refused
// one changed something: if the PUT with "Eve" stored the name before failing on book 9,
// afterRestart wouldn't find "Ada". Times with an offset come back in UTC, so 10:30+02:00 becomes
// 08:30Z, and 9999-12-31T23:00-02:00 would fall into the year 10000. With $previous, only the
// difference is applied: going from [2] to [3] removes 2 and adds 3, so [2, 1] becomes [1, 3].
// Book 2 can be deleted only after it has left the favorites.
inline const QList<Exchange> beforeRestart = {
    {"GET /api/author", {}, 200, "[]"},
    {"POST /api/author", R"({"name": "Ada", "born": "1815-12-10", "id": 7, "createdAt": "never"})", 201,
     R"({"id": 1, "name": "Ada", "born": "1815-12-10T00:00:00", "favorites": []})"},
    {"POST /api/book", R"({"title": "Größe'); DROP TABLE book;--", "author": 1, "unitPrice": 9.99, "isRead": false})",
     201, R"({"id": 1, "title": "Größe'); DROP TABLE book;--", "author": 1, "unitPrice": 9.99, "isRead": false})"},
    {"POST /api/book", R"({"title": " 007 🕵 ", "author": 1, "isRead": null})", 201,
     R"({"id": 2, "title": " 007 🕵 ", "unitPrice": null, "isRead": null})"},
    {"GET /api/book", {}, 200, R"([{"unitPrice": 9.99, "isRead": false}, {"title": " 007 🕵 ", "isRead": null}])"},
    {"POST /api/book", R"({"author": 1, "title": ")" + megabyte + "\"}", 201, R"({"id": 3})"},
    // PUT only changes the fields that it contains
    {"PUT /api/author/1", R"({"favorites": [2, 1], "id": 5})", 200, R"({"id": 1, "name": "Ada", "favorites": [2, 1]})"},
    {"PUT /api/author/1", R"({"born": "2024-12-12T10:30:00.000+02:00"})", 200,
     R"({"born": "2024-12-12T08:30:00Z", "favorites": [2, 1]})"},
    {"PUT /api/book/1", R"({"isRead": true, "unitPrice": null})", 200,
     R"({"author": 1, "isRead": true, "unitPrice": null})"},
    {"PUT /api/book/1", R"({"title": "1984", "unitPrice": 9.50})", 200, R"({"title": "1984", "unitPrice": 9.5})"},
    // Errors are reported, and don't change anything
    {"POST /api/book", "{no json", 400, "JSON"},
    {"POST /api/book", "[]", 400, "object"},
    {"POST /api/author", R"({"name": ")" + megabyte.repeated(11) + "\"}", 413, "large"},
    {"POST /api/book", R"({"author": 1})", 400, "title"},
    {"POST /api/book", R"({"title": "", "author": 1})", 400, "title is required"},
    {"POST /api/book", R"({"title": " \u00a0", "author": 1})", 400, "title is required"},
    {"POST /api/book", R"({"title": true, "author": 1})", 400, "title"},
    {"POST /api/book", R"({"title": "a", "author": 9})", 400, "author"},
    {"PUT /api/book/1", R"({"title": null})", 400, "title"},
    {"PUT /api/book/1", R"({"title": ""})", 400, "title"},
    {"PUT /api/book/1", R"({"title": 1984})", 400, "title"},
    {"PUT /api/book/1", R"({"unitPrice": "9.50"})", 400, "unitPrice"},
    {"PUT /api/author/1", R"({"born": "2024-02-30"})", 400, "born"},
    {"PUT /api/author/1", R"({"name": "Eve", "favorites": [1, 9]})", 400, "favorites"},
    {"PUT /api/author/1", R"({"born": "9999-12-31T23:00:00-02:00"})", 400, "born"},
    {"PUT /api/author/1", R"({"name": "\u0000"})", 400, "name"},
    {"PUT /api/book/1", R"({"author": 99999999999})", 400, "author"},
    {"GET /api/book/99999999999", {}, 404, "not found"},
    {"GET /api/book/one", {}, 400, "id"},
    {"GET /api/book/9", {}, 404, "not found"},
    {"PUT /api/book/9", "{}", 404, "not found"},
    {"DELETE /api/book/9", {}, 404, "not found"},
    {"GET /api/nothing", {}, 404, "nothing"},
    {"DELETE /api/author/1", {}, 409, "Book"},
    {"DELETE /api/book/2", {}, 409, "Author"},
    // The client replaced book 2 with book 3, but somebody else had already added book 1
    {"PUT /api/author/1", R"({"favorites": [3], "$previous": {"favorites": [2]}})", 200, R"({"favorites": [1, 3]})"},
    {"PUT /api/author/1", R"({"favorites": [1]})", 200, R"({"favorites": [1]})"},
    {"DELETE /api/book/2", {}, 200, "null"},
};

// Sent after the process was killed and started again, so these records must come from storage.
// Arrays must have the expected length, so a record left behind by a refused request would be
// noticed. Book 3 has the highest ID when it is deleted, and the 404 for it afterwards shows that
// the next book got a different one. Author 2 lists book 1 twice, and both entries must be kept.
// The lists below need this author.
inline const QList<Exchange> afterRestart = {
    {"GET /api/author", {}, 200, R"([{"id": 1, "name": "Ada", "born": "2024-12-12T08:30:00Z", "favorites": [1]}])"},
    {"GET /api/book", {}, 200, R"([{"id": 1, "isRead": true}, {"id": 3, "title": ")" + megabyte + "\"}]"},
    {"DELETE /api/book/3", {}, 200, "null"},
    {"POST /api/book", R"({"title": "No id is given twice", "author": 1})", 201, "{}"},
    {"GET /api/book/3", {}, 404, "not found"},
    {"POST /api/author", R"({"name": "Bo", "favorites": [1, 1]})", 201, R"({"id": 2, "favorites": [1, 1]})"},
    {"GET /api/author/2", {}, 200, R"({"born": null, "favorites": [1, 1]})"},
};

/// More requests for a data model in which both the author and the book have the relation.
inline const QList<Exchange> otherSide = {
    {"PUT /api/author/2", R"({"books": [1]})", 200, R"({"books": [1]})"},
    {"GET /api/book/1", {}, 200, R"({"author": 2})"},
    {"PUT /api/author/2", R"({"books": []})", 200, R"({"books": [1]})"}, // a book must have an author
    {"PUT /api/author/2", R"({"books": [9]})", 400, "books"},
};

/// After those requests, requests for parts of a list.
inline const QList<Exchange> pages = {
    {"GET /api/author?limit=1000", {}, 200, R"([{"id": 2, "favorites": [1, 1], "books": [1]}, {"id": 1}])", 2},
    {"GET /api/author?limit=1&page=2", {}, 200, R"([{"id": 1, "favorites": [1]}])", 2},
    {"GET /api/author?limit=2&page=2", {}, 200, "[]", 2},
    {"GET /api/author?limit=1000&page=1000000", {}, 200, "[]", 2},
    {"GET /api/author?ids=2,9,1", {}, 200, R"([{"id": 1, "favorites": [1]}, {"id": 2, "favorites": [1, 1]}])"},
    {"GET /api/author?limit=0", {}, 400, "limit"},
    {"GET /api/author?limit=1001", {}, 400, "limit"},
    {"GET /api/author?limit=ten", {}, 400, "limit"},
    {"GET /api/author?limit=1&page=0", {}, 400, "page"},
    {"GET /api/author?ids=1)OR(1", {}, 400, "ids"},
};
} // namespace ServiceContract
