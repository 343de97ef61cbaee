// Package docs generates the OpenAPI description of the API. Swagger UI displays it.
package docs

import (
	"encoding/json"
	"sort"

	"github.com/swaggo/swag"
%% if hasDataModel

%% if routes
	"<%app.goModule%>/internal/models"
%% end
	"<%app.goModule%>/internal/store"
%% end
)

type object = map[string]any

var (
	text    = object{"type": "string"}
	boolean = object{"type": "boolean"}
	date    = object{"type": "string", "example": "2024-12-12T00:00:00"}
	id      = object{"type": "integer", "format": "int64", "example": 1}
	nothing = object{"type": "object", "nullable": true, "example": nil}
	total   = object{"type": "integer", "description": "The number of all records, if limit is set"}
	failure = object{"description": "Error", "content": inJSON(complete(object{"success": boolean, "error": text, "message": text}))}
)

type document struct{}

func init() { swag.Register(swag.Name, document{}) }

func (document) ReadDoc() string {
	paths := object{}
%% if hasDataModel
%% for entity in entities
%% if entity.isAccount
%% else
	describeModel(paths, "<%entity.route%>", models.<%entity.exportedName%>)
%% end
%% end
%% else
%% for route in routes
	describe(paths, "<%route.path%>", "<%route.name%>", object{}, object{}, object{})
%% end
%% end
%% if app.hasLogins
	describeLogins(paths)
%% end
	description := object{"openapi": "3.0.3", "servers": []object{{"url": "/api"}}, "paths": paths}
	description["info"] = object{"title": "<%app.name|json%>", "version": "1.0.0"}
%% if app.hasLogins
	description["components"] = object{"securitySchemes": object{"token": object{"type": "http", "scheme": "bearer"}}}
	description["security"] = []object{{"token": []string{}}}
%% end
	text, _ := json.Marshal(description) // can't fail, because the map contains only plain values
	return string(text)
}

%% if hasDataModel
var types = map[store.Kind]object{
	store.Text:      text,
	store.Number:    {"type": "number", "format": "double"},
	store.Boolean:   boolean,
	store.Date:      date,
	store.Reference: id,
	store.List:      listOf(id),
}

func typeOf(field store.Field, isNullable bool) object {
	described := object{"nullable": isNullable}
	for key, part := range types[field.Kind] {
		described[key] = part
	}
	return described
}

func describeModel(paths object, route string, model *store.Model) {
	values, record := object{}, object{"id": id, "createdAt": date, "updatedAt": date}
	var required []string
	for _, field := range model.Fields {
		values[field.Key] = typeOf(field, !field.Required && field.Kind != store.List)
		record[field.Key] = typeOf(field, field.MayBeNull())
		if field.Required {
			required = append(required, field.Key)
		}
	}
	response := complete(record)
	response["title"] = model.Name
	creation := object{"type": "object", "properties": values}
	if required != nil {
		creation["required"] = required
	}
	describe(paths, route, model.Name, response, creation, object{"type": "object", "properties": values})
	listing(paths["/"+route].(object)["get"].(object))
}

%% end
// describe adds the paths for one kind of record. The last two parameters are the request bodies of POST and PUT.
func describe(paths object, route, name string, record, creation, update object) {
	paths["/"+route] = object{
		"get":  operation(name, "List all "+name+" records", "200", nil, listOf(record)),
		"post": operation(name, "Create new "+name, "201", creation, record),
	}
	paths["/"+route+"/{id}"] = withID(object{
		"get":    operation(name, "Get "+name+" by ID", "200", nil, record),
		"put":    operation(name, "Update "+name, "200", update, record),
		"delete": operation(name, "Delete "+name, "200", nil, nothing),
	})
}

%% if app.hasLogins
func describeLogins(paths object) {
	login := func(summary, status string, body, data object) object {
		return operation("Logins", summary, status, body, data)
	}
	role := object{"type": "string", "enum": []string{"admin", "user"}}
	account := complete(object{"id": id, "email": text, "username": text, "role": role, "createdAt": date})
	account["title"] = "Account"
	session := complete(object{"accessToken": text, "refreshToken": text, "user": account})
	change := object{"type": "object", "properties": object{"email": text, "username": text, "password": text, "role": role}}
	registration := object{"type": "object", "properties": change["properties"], "required": []string{"email", "username", "password"}}

	open := object{
		"/auth/login":           login("Log in", "200", complete(object{"email": text, "password": text}), session),
		"/auth/refresh":         login("Get new tokens", "200", complete(object{"refreshToken": text}), session),
		"/auth/forgot-password": login("Request a password reset link", "200", complete(object{"email": text}), nothing),
		"/auth/reset-password":  login("Set a new password", "200", complete(object{"token": text, "password": text}), nothing),
	}
	for path, described := range open {
		described.(object)["security"] = []object{}
		paths[path] = object{"post": described}
	}
	paths["/auth/logout"] = object{"post": login("Log out", "200", nil, nothing)}
	paths["/auth/me"] = object{"get": login("Get your own account", "200", nil, account)}
	paths["/auth/register"] = object{"post": login("Create an account", "201", registration, account)}
%% if app.refersToAccounts
	listed := object{"title": "ListedAccount", "type": "object", "properties": account["properties"], "required": []string{"id", "username"}}
	paths["/users"] = object{"get": listing(login("List all accounts (only administrators see more than the names)", "200", nil, listOf(listed)))}
%% else
	paths["/users"] = object{"get": listing(login("List all accounts", "200", nil, listOf(account)))}
%% end
	paths["/users/{id}"] = withID(object{
		"put":    login("Update an account", "200", change, account),
		"delete": login("Delete an account", "200", nil, nothing),
	})
}

%% end
func operation(tag, summary, status string, body, data object) object {
	response := complete(object{"success": boolean, "data": data})
	if data["type"] == "array" {
		response["properties"].(object)["total"] = total
	}
	success := object{"description": "Success", "content": inJSON(response)}
	described := object{"tags": []string{tag}, "summary": summary, "responses": object{status: success, "default": failure}}
	if body != nil {
		described["requestBody"] = object{"required": true, "content": inJSON(body)}
	}
	return described
}

// listing adds the parameters that select records of a list.
func listing(operation object) object {
	parameter := func(name, description string, schema object) object {
		return object{"name": name, "in": "query", "description": description, "schema": schema, "explode": false}
	}
	operation["parameters"] = []object{
		parameter("limit", "Returns a page with up to this many records, newest first", object{"type": "integer", "minimum": 1, "maximum": 1000}),
		parameter("page", "The number of the page", object{"type": "integer", "minimum": 1, "default": 1}),
		parameter("ids", "Returns only the records with these ids", listOf(id)),
	}
	return operation
}

func withID(path object) object {
	path["parameters"] = []object{{"name": "id", "in": "path", "required": true, "schema": id}}
	return path
}

func inJSON(schema object) object { return object{"application/json": object{"schema": schema}} }

func listOf(items object) object { return object{"type": "array", "items": items} }

// complete returns the schema of an object in which all of these properties are required.
func complete(properties object) object {
	var keys []string
	for key := range properties {
		keys = append(keys, key)
	}
	sort.Strings(keys)
	return object{"type": "object", "properties": properties, "required": keys}
}
