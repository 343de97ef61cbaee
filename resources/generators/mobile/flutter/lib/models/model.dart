/// Its fields are final. A change makes a new object: item.copyWith(field: value)

%% if imports
%% for file in imports
import '<%file%>';
%% end

%% end
class <%name%> {
%% if addsId
  final String id;
%% end
%% for field in fields
  final <%field.declaredType%> <%field.name%>;
%% end

  <%name%>({
%% if addsId
    String? id,
%% end
%% for field in fields
    <%field.required%>this.<%field.name%>,
%% end
%% if addsId
  }) : id = id ?? DateTime.now().microsecondsSinceEpoch.toString();
%% else
  });
%% end

  /// Two objects with the same <%identity%> are the same item, before and after a change
  @override
  bool operator ==(Object other) => other is <%name%> && other.<%identity%> == <%identity%>;

  @override
  int get hashCode => <%identity%>.hashCode;

  @override
  String toString() => '<%name%>(<%shownFields%>)';

  /// Create a copy with updated fields
  <%name%> copyWith({
%% if addsId
    String? id,
%% end
%% for field in fields
    <%field.type%>? <%field.name%>,
%% end
  }) {
    return <%name%>(
%% if addsId
      id: id ?? this.id,
%% end
%% for field in fields
      <%field.name%>: <%field.name%> ?? this.<%field.name%>,
%% end
    );
  }

  /// Create from JSON map
  factory <%name%>.fromJson(Map<String, dynamic> json) {
    return <%name%>(
%% if addsId
      id: json['id'] as String?,
%% end
%% for field in fields
      <%field.name%>: <%field.fromJson%>,
%% end
    );
  }

%% if hasTexts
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
%% if addsId
      'id': id,
%% end
%% for field in fields
      '<%field.key|dart%>': <%field.toJson%>,
%% end
    };
  }
}
