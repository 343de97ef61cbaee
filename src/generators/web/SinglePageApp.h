#pragma once

#include "generators/web/WebFamily.h"

/// The table rows of a single-page Vite project. React and Vue have the same layout, with different names.
struct SinglePageApp
{
    QString folder;         ///< the folder of its resources: "react"
    QString ending;         ///< the suffix of component files: "tsx"
    QString hooks;          ///< the folder of `useAuth`: "hooks"
    QString pages;          ///< the folder of the pages: "pages"
    QString page;           ///< what the names of pages end with: "Page"
    QString schemaTemplate; ///< the template for an entity's schema module

    /// The configuration files and index.html in the project's top folder.
    static WebPlanGroup projectFiles();
    /// The HTTP client, and for each entity its type, API module, schema, and hook.
    QList<WebPlanGroup> dataFiles() const;
    QStringList authFiles() const;

    /// Maps files to the templates that don't depend on a framework. These come before the framework's own rows.
    static QList<WebRoute> generalRoutes();
    /// Maps files to the templates for entities and accounts. These come after the framework's own rows.
    QList<WebRoute> entityAndAuthRoutes() const;
};
