// Package auth manages accounts and logins. Responses must never contain more of an account than publicUser returns.
package auth

import (
	"regexp"
	"strings"
	"sync"
	"time"
	"unicode/utf8"

	"github.com/gin-gonic/gin"
	"golang.org/x/crypto/bcrypt"

	"<%app.goModule%>/internal/api"
	"<%app.goModule%>/internal/models"
	"<%app.goModule%>/internal/store"
)

const passwordBytes = 72 // bcrypt ignores any further bytes

// firstHash is the hash of the first administrator's password. Before you publish this code, change that password in
// the app, because anyone who has the hash can try to crack it.
const firstHash = "<%admin.passwordHash%>"

var users = models.User

// changes serializes account updates, so that each token works only once and there's always an administrator.
var changes sync.Mutex

var emailAddress = regexp.MustCompile(`^[^\s@]+@[^\s@]+$`)

var accountFields = store.Fields{{Key: "email", Required: true}, {Key: "username", Required: true}, {Key: "password"}, {Key: "role"}}

// seedAdmin creates the first administrator unless one already exists.
func seedAdmin() error {
	const email = "<%admin.email|json%>"
	admins, err := users.FindAll("role", "admin")
%% for hash in admin.replacedHashes
	// If an administrator still has the password from an earlier version of this code, replace it.
	for _, admin := range admins {
		if admin.Text("passwordHash") == "<%hash%>" {
			_, err = users.Update(admin.ID(), store.Values{"passwordHash": firstHash, "refreshToken": nil})
		}
	}
%% end
	if err != nil || len(admins) > 0 {
		return err
	}
	if taken, err := findByEmail(email); err != nil || taken != nil {
		return err
	}
	_, err = users.Create(store.Values{"email": email, "username": "<%admin.username|json%>", "passwordHash": firstHash, "role": "admin"})
	return err
}

func publicUser(user store.Record) gin.H {
	created, _ := user.Value("createdAt").(time.Time)
	return gin.H{"id": user.ID(), "email": user.Text("email"), "username": user.Text("username"), "role": user.Text("role"),
		"createdAt": store.FormatDate(created)}
}

// find returns nil if no account has this value.
func find(key string, value any) (*store.Record, error) {
	found, err := users.FindAll(key, value)
	if err != nil || len(found) == 0 {
		return nil, err
	}
	return &found[0], nil
}

func normalEmail(email string) string { return strings.ToLower(strings.TrimSpace(email)) }

func findByEmail(email string) (*store.Record, error) { return find("email", normalEmail(email)) }

// findByPassword always takes the same amount of time, so attackers can't tell which email addresses have an account.
func findByPassword(email, password string) (*store.Record, error) {
	user, err := findByEmail(email)
	hash := firstHash
	if user != nil {
		hash = user.Text("passwordHash")
	}
	if bcrypt.CompareHashAndPassword([]byte(hash), []byte(password)) != nil || len(password) > passwordBytes {
		return nil, err
	}
	return user, err
}

// setPassword also ends all sessions and invalidates password reset links.
func setPassword(values store.Values, password string) error {
	if password == "" || len(password) > passwordBytes {
		return api.Errorf(400, "password must have 1 to %d bytes", passwordBytes)
	}
	hash, err := bcrypt.GenerateFromPassword([]byte(password), bcrypt.DefaultCost)
	values["passwordHash"], values["refreshToken"], values["resetToken"], values["resetTokenExpiry"] = string(hash), nil, nil, nil
	return err
}

func readAccount(c *gin.Context, isUpdate bool) (store.Values, error) {
	given, err := accountFields.Read(c, isUpdate)
	if err != nil {
		return nil, err
	}
	values := store.Values{}
	if email, isGiven := given["email"].(string); isGiven {
		if email = normalEmail(email); len(email) > <%app.maxLength.email%> || !emailAddress.MatchString(email) {
			return nil, api.Errorf(400, "email must be an email address")
		}
		values["email"] = email
	}
	if name, isGiven := given["username"].(string); isGiven {
		if strings.TrimSpace(name) == "" || utf8.RuneCountInString(name) > <%app.maxLength.username%> {
			return nil, api.Errorf(400, "username must have 1 to <%app.maxLength.username%> characters")
		}
		values["username"] = name
	}
	if role, _ := given["role"].(string); role == "admin" || role == "user" {
		values["role"] = role
	} else if role != "" {
		return nil, api.Errorf(400, `role must be "admin" or "user"`)
	} else if !isUpdate {
		values["role"] = "user"
	}
	if password, _ := given["password"].(string); password != "" || !isUpdate {
		err = setPassword(values, password)
	}
	return values, err
}

func ensureEmailIsFree(email string) error {
	owner, err := findByEmail(email)
	if owner != nil {
		return api.Errorf(409, "This email address is already taken")
	}
	return err
}

func ensureAnotherAdmin(id int64) error {
	admins, err := users.FindAll("role", "admin")
	if len(admins) == 1 && admins[0].ID() == id {
		return api.Errorf(409, "The last administrator can't be removed")
	}
	return err
}

%% if app.refersToAccounts
// listAccounts returns only the names to people who aren't administrators, so that they can choose a person.
func listAccounts(c *gin.Context) (any, error) {
	shown := publicUser
	if !isAdmin(c) {
		shown = func(user store.Record) gin.H { return gin.H{"id": user.ID(), "username": user.Text("username")} }
	}
%% else
func listAccounts(c *gin.Context) (any, error) {
%% end
	all, err := users.List(c)
	if err != nil {
		return nil, err
	}
	accounts := make([]gin.H, len(all))
	for index, user := range all {
%% if app.refersToAccounts
		accounts[index] = shown(user)
%% else
		accounts[index] = publicUser(user)
%% end
	}
	return accounts, nil
}

func register(c *gin.Context) (any, error) {
	values, err := readAccount(c, false)
	if err != nil {
		return nil, err
	}
	changes.Lock()
	defer changes.Unlock()
	if err := ensureEmailIsFree(values["email"].(string)); err != nil {
		return nil, err
	}
	return publicUserOf(users.Create(values))
}

func changeAccount(c *gin.Context) (any, error) {
	id, err := api.ID(c)
	if err != nil {
		return nil, err
	}
	values, err := readAccount(c, true)
	if err != nil {
		return nil, err
	}
	changes.Lock()
	defer changes.Unlock()
	user, err := users.Get(id)
	if email, isGiven := values["email"].(string); err == nil && isGiven && email != user.Text("email") {
		err = ensureEmailIsFree(email)
		values["resetToken"] = nil // invalidates password reset links sent to the old address
	}
	if err == nil && values["role"] == "user" {
		err = ensureAnotherAdmin(id)
	}
	if err != nil {
		return nil, err
	}
	return publicUserOf(users.Update(id, values))
}

func removeAccount(c *gin.Context) (any, error) {
	id, err := api.ID(c)
	if err != nil {
		return nil, err
	}
	changes.Lock()
	defer changes.Unlock()
	if err := ensureAnotherAdmin(id); err != nil {
		return nil, err
	}
	return nil, users.Delete(id)
}

func publicUserOf(user store.Record, err error) (any, error) {
	if err != nil {
		return nil, err
	}
	return publicUser(user), nil
}

