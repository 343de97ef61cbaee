import 'package:flutter/material.dart';
%% for file in modelFiles
import '../models/<%file%>';
%% end
import '../services/app_service.dart';
%% for file in screenFiles
import '<%file%>';
%% end

class <%name%> extends StatefulWidget {
%% if item
  /// The item that was tapped to open this screen, if any.
  final <%item%>? item;

  const <%name%>({super.key, this.item});
%% else
  const <%name%>({super.key});
%% end

  @override
  State<<%name%>> createState() => _<%name%>State();
}

class _<%name%>State extends State<<%name%>> {
%% if showsItem
  <%item%>? _item;
%% end
%% for model in lists
  List<<%model.name%>> <%model.list%> = [];
%% end
%% for form in allForms
%% for variable in form.variables
  <%variable.type%> <%variable.name%><%variable.initial%>;
%% end
%% end

%% if hasStart
  @override
  void initState() {
    super.initState();
%% if showsItem
    _item = widget.item;
%% end
%% for model in lists
    <%model.list%> = AppService.getAll<%model.plural%>();
%% end
%% for form in forms
%% if form.changesItem
    final item = widget.item;
    if (item != null) {
%% for variable in form.variables
      <%variable.name%> = <%variable.ofItem%>;
%% end
    }
%% end
%% end
  }

%% end
%% if lists
  /// Call this after each change.
  void _loadData() {
    if (!mounted) return;
    setState(() {
%% if showsItem
      _item = AppService.get<%item%>(widget.item?.id);
%% end
%% for model in lists
      <%model.list%> = AppService.getAll<%model.plural%>();
%% end
    });
  }

%% end
%% for form in forms
  void _save<%form.name%>() {
%% for variable in form.requiredReferences
    if (<%variable%> == null) return;
%% end
    final newItem = <%form.name%>(
%% if form.changesItem
      id: widget.item?.id,
%% end
%% for argument in form.arguments
      <%argument.name%>: <%argument.value%>,
%% end
    );
    AppService.save<%form.name%>(newItem);
%% if isOnlyForm
    Navigator.maybePop(context);
%% else
    _loadData();
%% end
  }

%% end
%% for form in helpers
  /// Saves the new item and selects it.
  void _save<%form.name%>() {
%% for variable in form.requiredReferences
    if (<%variable%> == null) return;
%% end
    final newItem = <%form.name%>(
%% for argument in form.arguments
      <%argument.name%>: <%argument.value%>,
%% end
    );
    AppService.save<%form.name%>(newItem);
    setState(() => <%form.choice%>);
%% if lists
    _loadData();
%% end
  }

%% end
%% for link in links
%% if link.item
  void _navigateTo<%link.name%>([<%link.item%>? tapped]) async {
%% if item
    final isStored = AppService.get<%item%>(widget.item?.id) != null;
%% end
    await Navigator.push(context, MaterialPageRoute(builder: (context) => <%link.name%>(item: tapped)));
%% else
  void _navigateTo<%link.name%>() async {
%% if item
    final isStored = AppService.get<%item%>(widget.item?.id) != null;
%% end
    await Navigator.push(context, MaterialPageRoute(builder: (context) => <%link.name%>()));
%% end
%% if item
    // Go back if the item was deleted on another screen.
    if (mounted && isStored && AppService.get<%item%>(widget.item?.id) == null) return Navigator.pop(context);
%% end
%% if lists
    _loadData();
%% end
  }

%% end
  @override
  Widget build(BuildContext context) {
    // __LLM_BUILD_METHOD__
    return Scaffold(
      appBar: AppBar(
        title: const Text('<%label|dart%>'),
        backgroundColor: Theme.of(context).colorScheme.inversePrimary,
      ),
      body: const Center(),
    );
  }
}
