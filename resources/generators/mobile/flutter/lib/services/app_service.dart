import 'dart:convert';
import 'dart:ui' show PlatformDispatcher;

import 'package:shared_preferences/shared_preferences.dart';
%% if models

%% end
%% for model in models
import '../models/<%model.file%>';
%% end

/// Stores the app's data. Screens call these methods instead of changing the data themselves.
class AppService {
  static late final SharedPreferences _storage;
%% for model in models
  static final List<<%model.name%>> <%model.list%> = [];
%% end

  /// Loads the stored data. Call this once, before showing the first screen.
  static Future<void> load() async {
    _storage = await SharedPreferences.getInstance();
%% for model in models
    <%model.list%>.addAll(_stored('<%model.key%>').map(<%model.name%>.fromJson));
    _backUpIfChanged('<%model.key%>', <%model.list%>);
    _store('<%model.key%>', <%model.list%>);
%% end
  }

%% if models
  static Iterable<Map<String, dynamic>> _stored(String key) {
    return (jsonDecode(_storage.getString(key) ?? '[]') as List).cast<Map<String, dynamic>>();
  }

  /// Returns whether all stored values were parsed without data loss.
  static bool _isKept(Object? stored, Object? read) {
    if (stored is Map && read is Map) return stored.keys.every((name) => _isKept(stored[name], read[name]));
    if (stored is List && read is List) {
      return stored.length == read.length && List.generate(stored.length, (index) => _isKept(stored[index], read[index])).every((isKept) => isKept);
    }
    return stored == null || stored == read;
  }

  /// Backs up stored data that no longer fits the models, because the next change would overwrite it.
  static void _backUpIfChanged(String key, List<Object> items) {
    final stored = _storage.getString(key);
    if (stored != null && !_isKept(jsonDecode(stored), jsonDecode(jsonEncode(items)))) {
      _storage.setString('$key until ${DateTime.now().toIso8601String()}', stored);
    }
  }

  static void _store(String key, List<Object> items) {
    _storage.setString(key, jsonEncode(items));
  }
%% for model in models

  static List<<%model.name%>> getAll<%model.plural%>() {
    return List.of(<%model.list%>);
  }

  static <%model.name%>? get<%model.name%>(String? id) {
    for (final item in <%model.list%>) {
      if (item.id == id) return item;
    }
    return null;
  }

  /// Adds an item, or replaces the one with the same id.
  static void save<%model.name%>(<%model.name%> item) {
    final index = <%model.list%>.indexOf(item);
    if (index == -1) {
      <%model.list%>.add(item);
    } else {
      <%model.list%>[index] = item;
    }
    _store('<%model.key%>', <%model.list%>);
  }

  static void update<%model.name%>(<%model.name%> item) {
    save<%model.name%>(item);
  }

  static void delete<%model.name%>(<%model.name%> item) {
    <%model.list%>.remove(item);
    _store('<%model.key%>', <%model.list%>);
  }
%% end
%% else
  // __LLM_SERVICE_METHODS__
%% end

  /// Formats a number for a text field with the user's decimal separator: 1250.5 or 1250,5.
  static String toText(double? number) {
    if (number == null || !number.isFinite) return '';
    return number.toString().replaceFirst(RegExp(r'\.0$'), '').replaceFirst('.', _decimalMark());
  }

  /// Parses a number from a text field, with or without thousands separators. Returns null if it isn't a number.
  static double? toNumber(String text) {
    final mark = _decimalMark();
    final betweenThousands = RegExp("(?<!^0)[${mark == ',' ? '.' : ','}\\s'’](?=\\d{3}(\\D|\$))");
    final plain = text.trim().replaceAll(betweenThousands, '');
    return double.tryParse(plain.replaceFirst(mark, '.').replaceFirst(',', '.'));
  }

  /// Flutter doesn't know the phone's decimal separator. These countries write 1,250.5, and all others 1.250,5.
  static String _decimalMark() {
    const places = 'am ar bn cy en fa fil ga gu he hi ja km kn ko ml mn mr ms my ne pa si sw ta te th tl ur zh zu '
        'de_CH de_LI it_CH es_CU es_DO es_GT es_HN es_MX es_NI es_PA es_PE es_PR es_SV es_US';
    final locale = PlatformDispatcher.instance.locale;
    final names = [locale.languageCode, '${locale.languageCode}_${locale.countryCode}'];
    return places.split(' ').any(names.contains) ? '.' : ',';
  }
}
