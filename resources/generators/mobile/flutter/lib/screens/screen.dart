import 'package:flutter/material.dart';
%% for file in modelFiles
import '../models/<%file%>';
%% end
import '../services/app_service.dart';
%% if screenFiles
// Screen imports for navigation
%% for file in screenFiles
import '<%file%>';
%% end
%% end

// CRITICAL: This screen has NO constructor parameters!
// It is instantiated as <%name%>() with no arguments.
// To share data between screens: use AppService static methods, NOT constructor parameters.
// To navigate with data: use Navigator.push(MaterialPageRoute(builder: (_) => Screen(item: item)))
class <%name%> extends StatefulWidget {
  const <%name%>({super.key});

  @override
  State<<%name%>> createState() => _<%name%>State();
}

class _<%name%>State extends State<<%name%>> {
  // Service instance
  // (AppService uses static methods, no instance needed)

  // State variables
  bool _isLoading = false;
%% for model in lists
  List<<%model.name%>> <%model.list%> = [];
%% end
%% for form in forms
%% for variable in form.variables
  <%variable.type%> <%variable.name%> = <%variable.value%>;
%% end
%% end

  @override
  void initState() {
    super.initState();
%% if lists
%% for model in lists
    <%model.list%> = AppService.getAll<%model.plural%>();
%% end
%% elif isOnlyForm
    // Ready for user input
%% else
    // Add initialization code as needed
%% end
  }

  // Event handlers that call AppService methods
%% if lists
  void _loadData() {
    setState(() {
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
    // Create the model with input values
    final newItem = <%form.name%>(
%% for argument in form.arguments
      <%argument.indent%><%argument.name%>: <%argument.value%>,
%% end
    );
    // Save to service
    AppService.save<%form.name%>(newItem);
%% if isOnlyForm
    // Return to previous screen
    Navigator.maybePop(context);
%% else
    // Refresh list
    _loadData(); // Refresh list after saving
%% end
  }
%% end
%% for link in links
%% if lists
  void _navigateTo<%link%>() async {
    await Navigator.push(
      context,
      MaterialPageRoute(builder: (context) => const <%link%>()),
    );
    _loadData(); // Refresh list after returning
  }
%% else
  void _navigateTo<%link%>() {
    Navigator.push(
      context,
      MaterialPageRoute(builder: (context) => const <%link%>()),
    );
  }
%% end
%% end
%% if hasNoHandlers

%% end

  @override
  Widget build(BuildContext context) {
    // __LLM_BUILD_METHOD__
    // Screen purpose: <%purpose|comment%>
    // UI Elements: <%elements|comment%>
    // IMPORTANT: Only use state variables and handlers defined above in this class!
    // Do NOT call AppService methods that don't exist - check app_service.dart for available methods
    // Available AppService methods pattern: getAll{Model}s(), save{Model}(), delete{Model}()
    return Scaffold(
      appBar: AppBar(
        title: const Text('<%label|dart%>'),
        backgroundColor: Theme.of(context).colorScheme.inversePrimary,
      ),
      body: const Center(
        child: Text('TODO: Implement UI'),
      ),
    );
  }
}
