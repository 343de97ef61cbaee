#pragma once

#include "base/Json.h"
#include "codegen/design/entities/EntityDefinition.h"
#include "codegen/design/screens/ScreenDefinition.h"

/// Names from several languages. All generated code must handle them, and its compiler must accept it.
namespace HardNames {
/// Entities as a job or a model describes them.
inline const QByteArray entities = R"([
    {"name": "İlaç", "fields": [{"name": "ad", "type": "string"}, {"name": "günlükDoz", "type": "number"}]},
    {"name": "Zähler", "fields": [{"name": "größe", "type": "number"}, {"name": "abgelesenAm", "type": "date"}]},
    {"name": "Préstamo", "fields": [{"name": "señal", "type": "boolean"}, {"name": "ilaç", "type": "İlaç"}]},
    {"name": "Расход", "fields": [{"name": "сумма", "type": "number"}, {"name": "счёт", "type": "Zähler"}]},
    {"name": "お店", "fields": [{"name": "名前", "type": "string"}, {"name": "商品", "type": "[Расход]"}]},
    {"name": "दवा", "fields": [{"name": "नाम", "type": "string"}, {"name": "दुकान", "type": "お店", "required": false}]},
    {"name": "ข่าว", "fields": [{"name": "ชื่อ", "type": "string"}]},
    {"name": "ข้าว", "fields": [{"name": "ชื่อ", "type": "string"}]},
    {"name": "Order Item", "fields": [{"name": "due date", "type": "date", "required": false}]},
    {"name": "class", "fields": [{"name": "class", "type": "string"}, {"name": "default", "type": "दवा"}]}])";

/// The screens of an app with these entities, as a model lists them.
inline const QString screens = QStringLiteral(R"(SCREENS:
- AlışverişScreen:
  - Purpose: Tümünü göster
  - Models: İlaç, Zähler, Préstamo, Расход, お店, दवा, ข่าว, ข้าว, Order Item, Class
  - NavigatesTo: İlaçScreen, お店Screen, दवाScreen, Расход
- İlaçScreen:
  - Purpose: Bir ilaç ekle
  - Models: İlaç
  - OpenedWith: İlaç
- お店Screen:
  - Purpose: 店
  - Models: お店
  - OpenedWith: お店
- दवाScreen:
  - Purpose: दवा
  - Models: दवा
  - OpenedWith: दवा
- Расход:
  - Purpose: Новый расход
  - Models: Расход
  - OpenedWith: Расход)");

template <typename Request> void giveTo(Request& request)
{
    request.approvedEntities = EntityDefinition::listFrom(Json::parse(entities).toArray());
    request.approvedScreens = ScreenDefinition::parseFromDesign(screens);
}
} // namespace HardNames
