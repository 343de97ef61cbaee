import 'package:flutter/material.dart';
import 'package:flutter_localizations/flutter_localizations.dart';
%% for screen in screens
import 'screens/<%screen.file%>';
%% end
import 'services/app_service.dart';

Future<void> main() async {
  WidgetsFlutterBinding.ensureInitialized();
  await AppService.load();
  WidgetsBinding.instance.addObserver(RebuildOnResume());
  runApp(const MyApp());
}

/// Rebuilds all widgets when the app returns to the foreground. Phones keep apps in memory, so a screen that shows
/// what's due today would still show yesterday's list the next morning.
class RebuildOnResume with WidgetsBindingObserver {
  @override
  void didChangeAppLifecycleState(AppLifecycleState state) {
    if (state == AppLifecycleState.resumed) WidgetsBinding.instance.rootElement?.visitChildren(_rebuild);
  }

  void _rebuild(Element element) {
    element.markNeedsBuild();
    element.visitChildren(_rebuild);
  }
}

class MyApp extends StatelessWidget {
  const MyApp({super.key});

  @override
  Widget build(BuildContext context) {
    return MaterialApp(
      title: '<%appName|dart%>',
      // Use the phone's locale for date pickers and other built-in widgets.
      localizationsDelegates: GlobalMaterialLocalizations.delegates,
      localeListResolutionCallback: (locales, _) => (locales ?? []).firstWhere(
        (locale) => kMaterialSupportedLanguages.contains(locale.languageCode),
        orElse: () => const Locale('en'),
      ),
      theme: ThemeData(
        colorScheme: ColorScheme.fromSeed(seedColor: Colors.deepPurple),
        useMaterial3: true,
      ),
      home: <%home%>(),
    );
  }
}
%% if hasTabs

class NavigationShell extends StatefulWidget {
  const NavigationShell({super.key});

  @override
  State<NavigationShell> createState() => _NavigationShellState();
}

class _NavigationShellState extends State<NavigationShell> {
  int _currentIndex = 0;

  final List<Widget> _screens = [<%instances%>];

  @override
  Widget build(BuildContext context) {
    return Scaffold(
      body: _screens[_currentIndex],
      bottomNavigationBar: BottomNavigationBar(
        type: BottomNavigationBarType.fixed,
        currentIndex: _currentIndex,
        onTap: (index) => setState(() => _currentIndex = index),
        selectedItemColor: Theme.of(context).colorScheme.primary,
        items: const [
%% for screen in screens
          BottomNavigationBarItem(icon: Icon(Icons.circle), label: '<%screen.label|dart%>'),
%% end
        ],
      ),
    );
  }
}
%% end
