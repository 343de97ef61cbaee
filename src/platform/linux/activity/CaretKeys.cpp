/*
 * Turns the key names in a JSON resource into XKB symbols, grouped by what the keys do to the
 * caret.
 */
#include "platform/linux/activity/CaretKeys.h"

#include "base/Files.h"
#include "base/Json.h"

#include <QJsonArray>
#include <xkbcommon/xkbcommon.h>

using namespace Qt::StringLiterals;

const CaretKeys& CaretKeys::shared()
{
    // Parsed on the first call only, then shared by all callers.
    static const CaretKeys keys = [] {
        const QJsonObject groups = Json::parseObject(readFile(u":/platform/gnome/keys.json"_s));
        const auto symbols = [&groups](QLatin1StringView group) {
            Symbols found;
            // A group that the JSON lacks gives an empty list. A name that xkbcommon doesn't know
            // is added as `XKB_KEY_NoSymbol`. Without flags, case matters: "a" and "A" are
            // different symbols.
            for (const QJsonValue& name : groups[group].toArray())
                found << xkb_keysym_from_name(name.toString().toUtf8().constData(), XKB_KEYSYM_NO_FLAGS);
            return found;
        };
        return CaretKeys{.toStart = symbols("toStart"_L1),
                         .toEnd = symbols("toEnd"_L1),
                         .leaving = symbols("leaving"_L1),
                         .searching = symbols("searching"_L1),
                         .staying = symbols("staying"_L1),
                         .writing = symbols("writing"_L1)};
    }();
    return keys;
}
