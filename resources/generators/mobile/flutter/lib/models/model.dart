%% if imports
%% for file in imports
import '<%file%>';
%% end

%% end
/// To change a field, create a copy: item.copyWith(field: value)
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

  /// The counter keeps ids unique if several items are created at the same time.
  static String _newId() => '${DateTime.now().microsecondsSinceEpoch}-${_made++}';

  /// Two objects with the same id are equal, even if one of them has been changed.
  @override
  bool operator ==(Object other) => other is <%name%> && other.id == id;

  @override
  int get hashCode => id.hashCode;

  @override
  String toString() => '<%name%>(<%shownFields%>)';

  /// Returns a copy with these fields changed.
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

  /// Parses an item from JSON.
  factory <%name%>.fromJson(Object? stored) {
    final json = stored is Map<String, dynamic> ? stored : const <String, dynamic>{};
    return <%name%>(
      id: json['id'] as String?,
%% for field in fields
      <%field.name%>: <%field.fromJson%>,
%% end
    );
  }

  Map<String, dynamic> toJson() {
    return {
      'id': id,
%% for field in fields
      '<%field.key|dart%>': <%field.toJson%>,
%% end
    };
  }
}
