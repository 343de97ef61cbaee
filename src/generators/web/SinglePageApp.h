#pragma once

#include "generators/web/WebFamily.h"

/// The rows of a single-page Vite project. React and Vue lay theirs out alike, in other words.
struct SinglePageApp
{
    QString folder;         ///< of the family's resources: "react"
    QString ending;         ///< of a component: "tsx"
    QString hooks;          ///< the folder of `useAuth`: "hooks"
    QString pages;          ///< their folder: "pages"
    QString page;           ///< what their names end with: "Page"
    QString schemaTemplate; ///< for the schema module of an entity

    /// The files at the top.
    static WebPlanGroup projectFiles();
    /// The HTTP client, and for each entity its type, API module, schema and hook.
    QList<WebPlanGroup> dataFiles() const;
    QStringList authFiles() const;

    /// Leads to the templates that know no framework. They come before a family's own rows.
    static QList<WebRoute> generalRoutes();
    /// Leads to the files of entities and accounts. They come after a family's own rows.
    QList<WebRoute> entityAndAuthRoutes() const;
};
