package auth

// An account's refreshToken field contains a JSON object. It maps the id of each session to the hash of its refresh
// token.

import (
	"crypto/rand"
	"crypto/sha256"
	"encoding/hex"
	"encoding/json"
	"fmt"
	"log"
	"os"
	"path/filepath"
	"sort"
	"strconv"
	"time"

	"github.com/gin-gonic/gin"
	"github.com/golang-jwt/jwt/v5"

	"<%app.goModule%>/internal/api"
%% if database.sqlite
	"<%app.goModule%>/internal/config"
%% end
	"<%app.goModule%>/internal/store"
)

const accessTokenLifetime = time.Hour
const refreshTokenLifetime = 7 * 24 * time.Hour
const resetTokenLifetime = time.Hour
const sessionsPerUser = 20

const invalidToken = "The token is invalid or has expired"

var secret []byte

type session struct {
	user store.Record
	id   string
}

// Init creates the first administrator. Call it once, after db.InitDB.
func Init() error {
	if secret = []byte(os.Getenv("JWT_SECRET")); len(secret) == 0 {
		var err error
		if secret, err = readSecret(); err != nil {
			log.Println("Everyone will have to log in again after a restart, because the secret can't be stored:", err)
		}
	}
	return seedAdmin()
}

// readSecret returns the secret that signs the tokens. It's stored in a file, so that people stay logged in when the
// server restarts. If the file can't be written, readSecret returns an error along with the secret.
func readSecret() ([]byte, error) {
%% if database.sqlite
	file := filepath.Join(filepath.Dir(config.Get("DATABASE_PATH", "data/database.sqlite")), "jwt-secret")
%% else
	file := filepath.Join("data", "jwt-secret")
%% end
	if stored, _ := os.ReadFile(file); len(stored) > 0 {
		return stored, nil
	}
	created := []byte(randomText(32))
	if err := os.MkdirAll(filepath.Dir(file), 0755); err != nil {
		return created, err
	}
	return created, os.WriteFile(file, created, 0600)
}

func randomText(size int) string {
	bytes := make([]byte, size)
	if _, err := rand.Read(bytes); err != nil {
		panic(err)
	}
	return hex.EncodeToString(bytes)
}

func hashOf(token string) string { return fmt.Sprintf("%x", sha256.Sum256([]byte(token))) }

func sessionsOf(user store.Record) map[string]string {
	var sessions map[string]string
	if json.Unmarshal([]byte(user.Text("refreshToken")), &sessions) != nil || sessions == nil {
		return map[string]string{}
	}
	return sessions
}

func (s session) sign(kind string, lifetime time.Duration) (string, error) {
	return jwt.NewWithClaims(jwt.SigningMethodHS256, jwt.MapClaims{
		"sub": strconv.FormatInt(s.user.ID(), 10), "sid": s.id, "type": kind, "jti": randomText(12), "exp": time.Now().Add(lifetime).Unix(),
	}).SignedString(secret)
}

// verify returns the session that a token belongs to. The kind is "access" or "refresh".
func verify(token, kind string) (session, error) {
	claims := jwt.MapClaims{}
	key := func(*jwt.Token) (any, error) { return secret, nil }
	if _, err := jwt.ParseWithClaims(token, claims, key, jwt.WithValidMethods([]string{"HS256"})); err != nil || claims["type"] != kind {
		return session{}, api.Errorf(401, invalidToken)
	}
	id, _ := strconv.ParseInt(fmt.Sprint(claims["sub"]), 10, 64) // if it's invalid, the id is 0, which no account has
	user, err := find("id", id)
	if err != nil {
		return session{}, err
	}
	sessionID := fmt.Sprint(claims["sid"])
	if user == nil || sessionsOf(*user)[sessionID] == "" {
		return session{}, api.Errorf(401, invalidToken)
	}
	return session{*user, sessionID}, nil
}

// save stores the hash of the session's new refresh token. If there's no token, the session ends.
func (s session) save(refreshToken string) error {
	sessions := sessionsOf(s.user)
	delete(sessions, s.id)
	if refreshToken != "" {
		var others []string
		for id := range sessions {
			others = append(others, id)
		}
		sort.Strings(others) // session ids start with the time of the login
		for ; len(others) >= sessionsPerUser; others = others[1:] {
			delete(sessions, others[0])
		}
		sessions[s.id] = hashOf(refreshToken)
	}
	text, err := json.Marshal(sessions)
	if err == nil {
		_, err = users.Update(s.user.ID(), store.Values{"refreshToken": string(text)})
	}
	return err
}

func (s session) issueTokens() (any, error) {
	access, err := s.sign("access", accessTokenLifetime)
	if err != nil {
		return nil, err
	}
	refresh, err := s.sign("refresh", refreshTokenLifetime)
	if err != nil {
		return nil, err
	}
	return gin.H{"accessToken": access, "refreshToken": refresh, "user": publicUser(s.user)}, s.save(refresh)
}

func login(given map[string]string) (any, error) {
	checked, err := findByPassword(given["email"], given["password"])
	if err != nil {
		return nil, err
	}
	changes.Lock()
	defer changes.Unlock()
	user, err := findByEmail(given["email"]) // the password may have changed in the meantime
	if err != nil {
		return nil, err
	}
	if checked == nil || user == nil || user.Text("passwordHash") != checked.Text("passwordHash") {
		return nil, api.Errorf(401, "Invalid email or password")
	}
	return session{*user, fmt.Sprintf("%016x", time.Now().UnixNano()) + randomText(8)}.issueTokens()
}

func refresh(given map[string]string) (any, error) {
	changes.Lock()
	defer changes.Unlock()
	current, err := verify(given["refreshToken"], "refresh")
	if err != nil {
		return nil, err
	}
	if sessionsOf(current.user)[current.id] != hashOf(given["refreshToken"]) {
		return nil, api.Errorf(401, invalidToken)
	}
	return current.issueTokens()
}

func logout(c *gin.Context) (any, error) {
	changes.Lock()
	defer changes.Unlock()
	user, err := users.Get(sessionOf(c).user.ID())
	if err != nil {
		return nil, err
	}
	return nil, session{user, sessionOf(c).id}.save("")
}

// forgotPassword responds before looking up the account, so that attackers can't tell which addresses have one.
func forgotPassword(given map[string]string) (any, error) {
	if os.Getenv("SMTP_HOST") == "" {
		return nil, api.Errorf(409, "This server can't send email. Ask an administrator for a new password")
	}
	go func() {
		if err := offerReset(given["email"]); err != nil {
			log.Println("Couldn't send a password reset link:", err)
		}
	}()
	return nil, nil
}

func offerReset(email string) error {
	token := randomText(32)
	changes.Lock()
	user, err := findByEmail(email)
	if user != nil {
		_, err = users.Update(user.ID(), store.Values{"resetToken": hashOf(token), "resetTokenExpiry": time.Now().UTC().Add(resetTokenLifetime)})
	}
	changes.Unlock()
	if user == nil || err != nil {
		return err
	}
	return sendResetLink(user.Text("email"), token)
}

func resetPassword(given map[string]string) (any, error) {
	values := store.Values{}
	if err := setPassword(values, given["password"]); err != nil {
		return nil, err
	}
	changes.Lock()
	defer changes.Unlock()
	user, err := find("resetToken", hashOf(given["token"]))
	if err != nil {
		return nil, err
	}
	if user != nil {
		if expiry, _ := user.Value("resetTokenExpiry").(time.Time); expiry.After(time.Now()) {
			_, err = users.Update(user.ID(), values)
			return nil, err
		}
	}
	return nil, api.Errorf(400, invalidToken)
}

