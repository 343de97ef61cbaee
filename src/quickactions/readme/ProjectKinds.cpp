#include "quickactions/readme/ProjectKinds.h"

#include <algorithm>
#include <QFileInfo>

using namespace Qt::StringLiterals;

namespace {

constexpr QStringView keyFileNames[] = {
    u"package.json",
    u"cargo.toml",
    u"requirements.txt",
    u"setup.py",
    u"build.gradle",
    u"pom.xml",
    u"podfile",
    u"gemfile",
    u"makefile",
    u"dockerfile",
    u"docker-compose.yml",
    u"docker-compose.yaml",
    u"pubspec.yaml",
    u"go.mod",
    u"tsconfig.json",
    u"vite.config.js",
    u"webpack.config.js",
};

// In both tables, the items of a list are separated by spaces.

struct Language
{
    QStringView name;
    QStringView extensions;
    QStringView entryPoints = u"main.* app.* index.*"; ///< most likely first; a star stands for any extension
    bool isForTools = false;                           ///< only used if there's no other language
};

constexpr QStringView scriptEntryPoints =
    u"index.js index.ts app.js app.ts main.js main.ts server.js server.ts App.jsx App.tsx index.jsx index.tsx";
constexpr QStringView jvmEntryPoints = u"Main.java Application.java App.java MainActivity.kt MainActivity.java Main.kt";

constexpr Language unknownLanguage{u"Unknown", {}};
constexpr Language languages[] = {
    {u"C", u"c"},
    {u"C#", u"cs", u"Program.cs Main.cs App.xaml.cs Startup.cs"},
    {u"C++", u"cpp cc cxx"},
    {u"C/C++", u"h hpp"},
    {u"Clojure", u"clj cljs"},
    {u"Dart", u"dart", u"main.dart app.dart"},
    {u"Elixir", u"ex exs"},
    {u"F#", u"fs"},
    {u"Go", u"go", u"main.go app.go server.go"},
    {u"Haskell", u"hs"},
    {u"Java", u"java", jvmEntryPoints},
    {u"JavaScript", u"js jsx", scriptEntryPoints},
    {u"Julia", u"jl"},
    {u"Kotlin", u"kt kts", jvmEntryPoints},
    {u"Lua", u"lua"},
    {u"Objective-C", u"m"},
    {u"Objective-C++", u"mm"},
    {u"OCaml", u"ml"},
    {u"PHP", u"php"},
    {.name = u"Perl", .extensions = u"pl pm", .isForTools = true},
    {u"Python", u"py", u"main.py app.py __main__.py run.py server.py application.py cli.py"},
    {u"R", u"r"},
    {u"Ruby", u"rb", u"app.rb main.rb application.rb server.rb config/routes.rb"},
    {u"Rust", u"rs", u"main.rs lib.rs app.rs"},
    {u"Scala", u"scala"},
    {.name = u"Shell", .extensions = u"sh bash", .isForTools = true},
    {u"Swift", u"swift",
     u"AppDelegate.swift App.swift ContentView.swift Main.swift ViewController.swift MainView.swift "
     u"SceneDelegate.swift"},
    {u"TypeScript", u"ts tsx", scriptEntryPoints},
    {u"Zig", u"zig"},
};

struct ProjectType
{
    QStringView name;
    QStringView manifests;       ///< one of them must be directly in the folder
    QStringView extensions = {}; ///< if set, there must also be a file with one of them
};

/// The first match wins.
constexpr ProjectType projectTypes[] = {
    {u"TypeScript/Node.js Project", u"package.json", u"ts tsx"},
    {u"JavaScript/Node.js Project", u"package.json"},
    {u"Rust Project", u"cargo.toml"},
    {u"Python Project", u"requirements.txt setup.py"},
    {u"Kotlin/Android Project", u"build.gradle pom.xml", u"kt"},
    {u"Java Project", u"build.gradle pom.xml"},
    {u"Go Project", u"go.mod"},
    {u"Flutter/Dart Project", u"pubspec.yaml"},
    {u"Ruby Project", u"gemfile"},
};

bool isXcodeBundle(QStringView path)
{
    return path.endsWith(u".xcodeproj", Qt::CaseInsensitive) || path.endsWith(u".xcworkspace", Qt::CaseInsensitive);
}

int filesWith(QStringView extensions, const ExtensionCounts& counts)
{
    int files = 0;
    for (const QStringView extension : extensions.split(u' '))
        files += counts.value(extension.toString());
    return files;
}

bool endsWithPattern(QStringView path, QStringView pattern)
{
    if (!pattern.endsWith(u'*'))
        return path.endsWith(pattern, Qt::CaseInsensitive);
    const qsizetype dot = path.lastIndexOf(u'.');
    return dot > path.lastIndexOf(u'/') && path.first(dot + 1).endsWith(pattern.chopped(1), Qt::CaseInsensitive);
}

} // namespace

bool ProjectKinds::isKeyFile(QStringView name)
{
    return std::ranges::count(keyFileNames, name) || isXcodeBundle(name);
}

QString ProjectKinds::detectPrimaryLanguage(const ExtensionCounts& extensions)
{
    const auto files = [&](const Language& language) { return filesWith(language.extensions, extensions); };
    const Language& mostCommon = *std::ranges::max_element(languages, {}, [&](const Language& language) {
        return std::pair(!language.isForTools && files(language) > 0, files(language));
    });
    return (files(mostCommon) > 0 ? mostCommon : unknownLanguage).name.toString();
}

QString ProjectKinds::detectProjectType(const QStringList& keyFiles, const ExtensionCounts& extensions)
{
    if (std::ranges::any_of(keyFiles, isXcodeBundle))
        return extensions.contains(u"swift"_s) ? u"iOS/macOS Swift Application"_s : u"Xcode Project"_s;
    const auto isInProject = [&](QStringView manifest) { return keyFiles.contains(manifest, Qt::CaseInsensitive); };
    for (const ProjectType& type : projectTypes) {
        if (std::ranges::any_of(type.manifests.split(u' '), isInProject) &&
            (type.extensions.isEmpty() || filesWith(type.extensions, extensions) > 0))
            return type.name.toString();
    }
    return u"Software Project"_s;
}

QStringList ProjectKinds::entryPoints(const QStringList& files, const QString& language)
{
    const Language* known = std::ranges::find(languages, language, &Language::name);
    if (known == std::end(languages))
        known = &unknownLanguage;
    const QList<QStringView> patterns = known->entryPoints.split(u' ');
    // Sorted by pattern, then by depth, then by path.
    std::vector<std::tuple<qsizetype, qsizetype, QString>> ranked;
    for (const QString& path : files) {
        const auto match = std::ranges::find_if(patterns, std::bind_front(endsWithPattern, QStringView(path)));
        if (match != patterns.end())
            ranked.emplace_back(match - patterns.begin(), path.count(u'/'), path);
    }
    if (ranked.empty()) {
        const QList<QStringView> extensions = known->extensions.split(u' ', Qt::SkipEmptyParts);
        for (const QString& path : files) {
            if (extensions.contains(QFileInfo(path).suffix().toLower()))
                ranked.emplace_back(0, path.count(u'/'), path);
        }
    }
    std::ranges::sort(ranked);
    QStringList paths;
    for (const auto& [priority, depth, path] : ranked)
        paths.append(path);
    return paths;
}
