/// Its fields are final. A change makes a new object: item.copyWith(field: value)

%% if imports
%% for file in imports
import '<%file%>';
%% end

%% end
class <%name%> {
  final String id;
%% for field in fields
  final <%field.declaredType%> <%field.name%>;
%% end

  <%name%>({
    String? id,
%% for field in fields
    <%field.required%>this.<%field.name%>,
%% end
  }) : id = id ?? _newId();

  static int _made = 0;

  /// The time alone would be the same for items that are made at once
  static String _newId() => '${DateTime.now().microsecondsSinceEpoch}-${_made++}';

  /// Two objects with the same id are the same item, before and after a change
  @override
  bool operator ==(Object other) => other is <%name%> && other.id == id;

  @override
  int get hashCode => id.hashCode;

  @override
  String toString() => '<%name%>(<%shownFields%>)';

  /// Create a copy with updated fields
  <%name%> copyWith({
    String? id,
%% for field in fields
    <%field.type%>? <%field.name%>,
%% end
  }) {
    return <%name%>(
      id: id ?? this.id,
%% for field in fields
      <%field.name%>: <%field.name%> ?? this.<%field.name%>,
%% end
    );
  }

%% if nameKey
  /// Create from JSON map, or from a name: an earlier version of the app may have stored no more
  factory <%name%>.fromJson(Object? stored) {
    final json = stored is Map<String, dynamic> ? stored : <String, dynamic>{'<%nameKey|dart%>': stored};
%% else
  /// Create from JSON map
  factory <%name%>.fromJson(Object? stored) {
    final json = stored is Map<String, dynamic> ? stored : const <String, dynamic>{};
%% end
    return <%name%>(
      id: json['id'] as String?,
%% for field in fields
      <%field.name%>: <%field.fromJson%>,
%% end
    );
  }

%% if nameKey
  /// What an earlier version of the app has stored there as text. An item that was referred to gives its name
  static String _text(Object? value) {
    if (value is Map) {
      return value.entries.where((part) => part.key != 'id').map((part) => part.value).whereType<String>().followedBy(['']).first;
    }
    return value is double ? value.toString().replaceFirst(RegExp(r'\.0$'), '') : value?.toString() ?? '';
  }

%% end
  /// Convert to JSON map
  Map<String, dynamic> toJson() {
    return {
      'id': id,
%% for field in fields
      '<%field.key|dart%>': <%field.toJson%>,
%% end
    };
  }
}
