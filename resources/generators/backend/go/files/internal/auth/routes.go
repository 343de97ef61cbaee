package auth

import (
	"strings"

	"github.com/gin-gonic/gin"

	"<%app.goModule%>/internal/api"
	"<%app.goModule%>/internal/store"
)

// RegisterRoutes adds the routes for logging in and for managing accounts.
func RegisterRoutes(open *gin.RouterGroup) {
	open.POST("/auth/login", withTexts(login, "email", "password"))
	open.POST("/auth/refresh", withTexts(refresh, "refreshToken"))
	open.POST("/auth/forgot-password", withTexts(forgotPassword, "email"))
	open.POST("/auth/reset-password", withTexts(resetPassword, "token", "password"))

	anyUser := open.Group("", Authenticate)
	anyUser.POST("/auth/logout", api.Handle(200, logout))
	anyUser.GET("/auth/me", api.Handle(200, func(c *gin.Context) (any, error) { return publicUser(sessionOf(c).user), nil }))

	admin := anyUser.Group("", requireAdmin)
	admin.POST("/auth/register", api.Handle(201, register))
%% if app.refersToAccounts
	anyUser.GET("/users", api.Handle(200, listAccounts))
%% else
	admin.GET("/users", api.Handle(200, listAccounts))
%% end
	admin.PUT("/users/:id", api.Handle(200, changeAccount))
	admin.DELETE("/users/:id", api.Handle(200, removeAccount))
}

// Authenticate rejects requests without a valid access token.
func Authenticate(c *gin.Context) {
	scheme, token, _ := strings.Cut(c.GetHeader("Authorization"), " ")
	if !strings.EqualFold(scheme, "Bearer") {
		api.Fail(c, api.Errorf(401, "An access token is required"))
	} else if current, err := verify(token, "access"); err != nil {
		api.Fail(c, err)
	} else {
		c.Set("session", current)
	}
}

func sessionOf(c *gin.Context) session { return c.MustGet("session").(session) }

func isAdmin(c *gin.Context) bool { return sessionOf(c).user.Text("role") == "admin" }

func requireAdmin(c *gin.Context) {
	if !isAdmin(c) {
		api.Fail(c, api.Errorf(403, "Only administrators can do this"))
	}
}

// withTexts requires these keys in the request body, and passes their values to the handler.
func withTexts(handler func(given map[string]string) (any, error), keys ...string) gin.HandlerFunc {
	var fields store.Fields
	for _, key := range keys {
		fields = append(fields, store.Field{Key: key, Kind: store.Text}) // not Required, because a password may consist of spaces
	}
	return api.Handle(200, func(c *gin.Context) (any, error) {
		values, err := fields.Read(c, false)
		if err != nil {
			return nil, err
		}
		given := map[string]string{}
		for _, key := range keys {
			if given[key], _ = values[key].(string); given[key] == "" {
				return nil, api.Errorf(400, "%s is required", key)
			}
		}
		return handler(given)
	})
}

