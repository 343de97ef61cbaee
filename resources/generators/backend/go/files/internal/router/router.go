// Package router maps paths to handlers.
package router

import (
	"github.com/gin-gonic/gin"

	"<%app.goModule%>/internal/api"
%% if app.hasLogins
	"<%app.goModule%>/internal/auth"
%% end
%% if routes
	"<%app.goModule%>/internal/handlers"
%% end
)

func Setup(engine *gin.Engine) {
%% if app.hasLogins
	auth.RegisterRoutes(engine.Group("/api"))
%% end
%% for route in routes
%% if app.hasLogins
	handlers.Register<%route.goName%>Routes(engine.Group("/api/<%route.path%>", auth.Authenticate))
%% else
	handlers.Register<%route.goName%>Routes(engine.Group("/api/<%route.path%>"))
%% end
%% end
	engine.NoRoute(func(c *gin.Context) {
		api.Fail(c, api.Errorf(404, "There is no route for %s %s", c.Request.Method, c.Request.URL.Path))
	})
}

