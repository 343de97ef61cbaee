// Package docs describes the API to Swagger UI.
package docs

import (
	"encoding/json"

	"github.com/swaggo/swag"
%% if hasDataModel

%% if routes
	"<%app.goModule%>/internal/models"
%% end
	"<%app.goModule%>/internal/store"
%% end
)

type object = map[string]any

%% if hasDataModel
var samples = map[store.Kind]any{store.Text: "text", store.Number: 9.99, store.Boolean: true, store.Date: "2024-12-12", store.Reference: 1, store.List: []int{}}

func bodyOf(model *store.Model) object {
	body := object{}
	for _, field := range model.Fields {
		body[field.Key] = samples[field.Kind]
	}
	return body
}

%% end
type document struct{}

func init() { swag.Register(swag.Name, document{}) }

func (document) ReadDoc() string {
	paths := object{}
%% if hasDataModel
%% for entity in entities
%% if entity.isAccount
%% else
	describe(paths, "<%entity.route%>", bodyOf(models.<%entity.exportedName%>))
%% end
%% end
%% else
%% for route in routes
	describe(paths, "<%route.path%>", object{})
%% end
%% end
%% if app.hasLogins
	account := object{"email": "", "username": "", "password": "", "role": "user"}
	paths["/auth/login"] = object{"post": operation("auth", "200", object{"email": "", "password": ""})}
	paths["/auth/refresh"] = object{"post": operation("auth", "200", object{"refreshToken": ""})}
	paths["/auth/logout"] = object{"post": operation("auth", "200", nil)}
	paths["/auth/me"] = object{"get": operation("auth", "200", nil)}
	paths["/auth/register"] = object{"post": operation("auth", "201", account)}
	paths["/auth/forgot-password"] = object{"post": operation("auth", "200", object{"email": ""})}
	paths["/auth/reset-password"] = object{"post": operation("auth", "200", object{"token": "", "password": ""})}
	paths["/users"] = object{"get": operation("users", "200", nil)}
	paths["/users/{id}"] = withID(object{"put": operation("users", "200", account), "delete": operation("users", "200", nil)})
%% end
	description := object{"swagger": "2.0", "basePath": "/api", "paths": paths}
	description["info"] = object{"title": "<%app.name|json%>", "version": "1.0"}
%% if app.hasLogins
	description["securityDefinitions"] = object{"token": object{"type": "apiKey", "in": "header", "name": "Authorization", "description": "Bearer ACCESSTOKEN"}}
	description["security"] = []object{{"token": []string{}}}
%% end
	text, _ := json.Marshal(description) // maps of plain values always encode
	return string(text)
}

func describe(paths object, route string, body object) {
	paths["/"+route] = object{"get": operation(route, "200", nil), "post": operation(route, "201", body)}
	paths["/"+route+"/{id}"] = withID(object{"get": operation(route, "200", nil), "put": operation(route, "200", body), "delete": operation(route, "200", nil)})
}

func operation(tag, status string, body object) object {
	described := object{"tags": []string{tag}, "responses": object{status: object{"description": "Success"}}}
	if body != nil {
		described["parameters"] = []object{{"name": "body", "in": "body", "required": true, "schema": object{"type": "object", "example": body}}}
	}
	return described
}

func withID(path object) object {
	path["parameters"] = []object{{"name": "id", "in": "path", "required": true, "type": "integer"}}
	return path
}

