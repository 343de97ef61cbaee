/*
 * Holds the table of ready-made screen designs as plain data. Each entry pairs search keywords
 * with screen templates that still contain placeholders: `findBestMatch` reads the keywords, and
 * `generateScreens` fills in an entity's name. The table is built on the first call of `library()`
 * and then shared as a constant by all callers. Names are stored as translation ids, which
 * `displayName` looks up on each call. The order of the entries matters, because it decides
 * between patterns that match a description equally well.
 */
#include "codegen/design/screens/ScreenPattern.h"

using namespace Qt::StringLiterals;

namespace {
// Turns "Card, Button, Text" into three strings. The separator is a comma followed by one space,
// so "getting started" stays a single keyword. The words aren't trimmed: a comma without a space
// would leave two words joined, and a second space would become part of the next word, which would
// then hardly be found in a description.
QStringList list(QStringView words)
{
    // An empty text would give a list with one empty string, not an empty list. As a keyword, that
    // string would be found in every description and add a point to its pattern, so even a
    // description that fits nothing would get a match. The table writes lists without entries as
    // `{}` instead.
    return words.toString().split(u", "_s);
}
} // namespace

// The fields of a template are given by position: name suffix, purpose, models, links, elements.
// The last three have the same type, so swapping them still compiles. A link and a suffix that are
// spelled alike get the same final name in `generateScreens`. Keywords are also found inside words
// and regardless of case, so related ones add up: "Currency converter" scores 3 for `converter`,
// with "convert", "converter" and "currency". "Analytics dashboard with statistics" scores 3 for
// both dashboard patterns, and the earlier one, `dashboard`, wins.
const QList<ScreenPattern>& ScreenPattern::library()
{
    // Stands for the entity in a template's list of models. `generateScreens` replaces the word,
    // so with "Book" the list becomes {"Book"}. It works on a copy of the template, which leaves
    // this shared list unchanged. The spelling has to be the one that `generateScreens` looks for,
    // including its case, or the word would stay as a model's name. Like the table below, which
    // copies it, the list is initialized once, even if several threads call at the same time. The
    // returned reference stays valid until the program ends.
    static const QStringList primary = {u"primary"_s};
    // clang-format off
    static const QList<ScreenPattern> patterns = {
        {u"single_screen"_s, QT_TRID_NOOP("screenPattern.singleScreen.name"),
         u"Simple utility with all functionality in one screen - no navigation needed"_s,
         list(u"single screen, one screen, simple, basic, quick, utility, tool, single view, one view"),
         u"None"_s, {
            {u"Screen"_s, u"Main screen with all {Model} functionality in one view"_s,
             primary, {}, {}},
        }},
        {u"crud_list"_s, QT_TRID_NOOP("screenPattern.crudList.name"),
         u"Manage a list of items with add, view, edit, and delete"_s,
         list(u"list, todo, task, note, item, inventory, manage, track, collection, catalog, record, log, entry"),
         u"NavigationStack"_s, {
            {u"ListScreen"_s, u"Display all {Model} items in a scrollable list with options to add new items"_s,
             primary, list(u"DetailScreen, AddScreen"), list(u"List, FloatingActionButton, Card")},
            {u"DetailScreen"_s, u"View details of a selected {Model} with options to edit or delete"_s,
             primary, list(u"EditScreen, ListScreen"), list(u"Card, Button, Text")},
            {u"AddScreen"_s, u"Form to create a new {Model}"_s,
             primary, list(u"ListScreen"), list(u"Form, TextField, Button")},
            {u"EditScreen"_s, u"Form to edit an existing {Model}"_s,
             primary, list(u"DetailScreen, ListScreen"), list(u"Form, TextField, Button")},
        }},
        {u"converter"_s, QT_TRID_NOOP("screenPattern.converter.name"),
         u"Convert between two formats, units, or representations"_s,
         list(u"convert, converter, calculator, translate, transform, exchange, unit, currency, temperature, length, weight, measurement"),
         u"TabBar"_s, {
            {u"InputAScreen"_s, u"Enter values in the first format and see the converted result"_s,
             primary, list(u"InputBScreen"), list(u"TextField, Button, Text, Card")},
            {u"InputBScreen"_s, u"Enter values in the second format and see the converted result"_s,
             primary, list(u"InputAScreen"), list(u"TextField, Button, Text, Card")},
        }},
        {u"dashboard"_s, QT_TRID_NOOP("screenPattern.dashboard.name"),
         u"Overview with summary cards and drill-down to details"_s,
         list(u"dashboard, overview, summary, analytics, stats, statistics, report, monitor, fitness, health, finance, budget, tracker"),
         u"BottomNavigationBar"_s, {
            {u"DashboardScreen"_s, u"Overview showing summary statistics and quick access to main features"_s,
             primary, list(u"DetailScreen, SettingsScreen"), list(u"Card, Chart, Grid, Text")},
            {u"DetailScreen"_s, u"Detailed view of a specific {Model} or data point"_s,
             primary, list(u"DashboardScreen"), list(u"Card, List, Chart, Text")},
            {u"SettingsScreen"_s, u"App settings and preferences"_s,
             {}, list(u"DashboardScreen"), list(u"List, Toggle, Picker")},
        }},
        {u"social_feed"_s, QT_TRID_NOOP("screenPattern.socialFeed.name"),
         u"Content feed with posts, profiles, and interactions"_s,
         list(u"feed, social, post, share, profile, comment, like, follow, community, news, blog, article, story"),
         u"BottomNavigationBar"_s, {
            {u"FeedScreen"_s, u"Scrollable feed of {Model} posts from users"_s,
             primary, list(u"DetailScreen, ProfileScreen, CreateScreen"), list(u"List, Card, Image, Button")},
            {u"DetailScreen"_s, u"Full view of a single {Model} with comments and interactions"_s,
             primary, list(u"FeedScreen, ProfileScreen"), list(u"Card, Image, Text, Button, TextField")},
            {u"ProfileScreen"_s, u"User profile showing their {Model} posts and info"_s,
             primary, list(u"FeedScreen, SettingsScreen"), list(u"Image, Text, List, Button")},
            {u"CreateScreen"_s, u"Create a new {Model} post"_s,
             primary, list(u"FeedScreen"), list(u"Form, TextField, ImagePicker, Button")},
        }},
        {u"ecommerce"_s, QT_TRID_NOOP("screenPattern.ecommerce.name"),
         u"Browse products, add to cart, and checkout"_s,
         list(u"shop, store, product, cart, checkout, buy, purchase, order, ecommerce, e-commerce, catalog, browse, price"),
         u"BottomNavigationBar"_s, {
            {u"CatalogScreen"_s, u"Browse all {Model} products with search and filters"_s,
             primary, list(u"DetailScreen, CartScreen"), list(u"Grid, Card, SearchBar, Image")},
            {u"DetailScreen"_s, u"View {Model} details, images, price, and add to cart"_s,
             primary, list(u"CatalogScreen, CartScreen"), list(u"Image, Text, Button, Card")},
            {u"CartScreen"_s, u"View items in cart, adjust quantities, and proceed to checkout"_s,
             primary, list(u"CatalogScreen, CheckoutScreen"), list(u"List, Card, Button, Text")},
            {u"CheckoutScreen"_s, u"Enter shipping and payment details to complete purchase"_s,
             primary, list(u"CartScreen, CatalogScreen"), list(u"Form, TextField, Button, Card")},
        }},
        {u"settings"_s, QT_TRID_NOOP("screenPattern.settings.name"),
         u"Configure app settings with categories and options"_s,
         list(u"settings, preferences, config, configuration, options, customize, personalize"),
         u"NavigationStack"_s, {
            {u"SettingsScreen"_s, u"Main settings menu with categories"_s,
             {}, list(u"CategoryScreen"), list(u"List, Icon, Text")},
            {u"CategoryScreen"_s, u"Settings for a specific category with toggles and pickers"_s,
             {}, list(u"SettingsScreen"), list(u"List, Toggle, Picker, Slider")},
        }},
        {u"onboarding"_s, QT_TRID_NOOP("screenPattern.onboarding.name"),
         u"Welcome screens and initial setup wizard"_s,
         list(u"onboarding, welcome, tutorial, setup, wizard, intro, introduction, getting started"),
         u"PageView"_s, {
            {u"WelcomeScreen"_s, u"Welcome message and app introduction"_s,
             {}, list(u"FeatureScreen"), list(u"Image, Text, Button")},
            {u"FeatureScreen"_s, u"Highlight key app features with carousel"_s,
             {}, list(u"WelcomeScreen, SetupScreen"), list(u"PageView, Image, Text, Button")},
            {u"SetupScreen"_s, u"Initial configuration and preferences"_s,
             {}, list(u"HomeScreen"), list(u"Form, Toggle, Picker, Button")},
            {u"HomeScreen"_s, u"Main app screen after onboarding"_s,
             primary, {}, list(u"Card, List, Button")},
        }},
        {u"media_gallery"_s, QT_TRID_NOOP("screenPattern.mediaGallery.name"),
         u"Browse, view, and organize photos or videos"_s,
         list(u"photo, image, picture, gallery, album, video, media, camera, capture"),
         u"BottomNavigationBar"_s, {
            {u"GalleryScreen"_s, u"Grid view of all {Model} media items"_s,
             primary, list(u"ViewerScreen, AlbumScreen"), list(u"Grid, Image, FloatingActionButton")},
            {u"ViewerScreen"_s, u"Full-screen view of a single {Model} with swipe navigation"_s,
             primary, list(u"GalleryScreen"), list(u"Image, PageView, Button")},
            {u"AlbumScreen"_s, u"Organize {Model} items into albums"_s,
             primary, list(u"GalleryScreen"), list(u"Grid, Card, Text")},
        }},
        {u"admin_crud"_s, QT_TRID_NOOP("screenPattern.adminCrud.name"),
         u"Full CRUD administration with data tables, filters, and forms"_s,
         list(u"admin, crud, table, manage, data, records, panel, backend, administration, management"),
         u"SideNavigation"_s, {
            {u"ListPage"_s, u"Data table view of all {Model}s with filtering, sorting, and pagination"_s,
             primary, list(u"DetailPage, FormPage"), list(u"DataTable, SearchBar, FilterPanel, Button, Pagination")},
            {u"DetailPage"_s, u"View full details of a single {Model} with edit and delete options"_s,
             primary, list(u"ListPage, FormPage"), list(u"Card, DetailView, Button")},
            {u"FormPage"_s, u"Create or edit a {Model} with form validation"_s,
             primary, list(u"ListPage, DetailPage"), list(u"Form, TextField, Button, DatePicker, Select")},
        }},
        {u"analytics_dashboard"_s, QT_TRID_NOOP("screenPattern.analyticsDashboard.name"),
         u"Dashboard with metrics, charts, and summary statistics"_s,
         list(u"dashboard, analytics, metrics, charts, kpi, report, statistics, overview, insights"),
         u"SideNavigation"_s, {
            {u"DashboardPage"_s, u"Overview with key metrics, charts, and recent activity"_s,
             primary, list(u"DetailPage, ListPage"), list(u"MetricCard, BarChart, LineChart, PieChart, DataTable")},
            {u"DetailPage"_s, u"Drill-down view for specific metrics or records"_s,
             primary, list(u"DashboardPage"), list(u"Card, Chart, DataTable, DetailView")},
        }},
    };
    // clang-format on
    return patterns;
}
