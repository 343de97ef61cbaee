package auth

// An account's refreshToken holds, as JSON, the hash of the refresh token of each of its sessions.

import (
	"crypto/rand"
	"crypto/sha256"
	"encoding/hex"
	"encoding/json"
	"fmt"
	"log"
	"os"
	"sort"
	"strconv"
	"time"

	"github.com/gin-gonic/gin"
	"github.com/golang-jwt/jwt/v5"

	"<%app.goModule%>/internal/api"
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

// Init must run once, when the database is there.
func Init() error {
	if secret = []byte(os.Getenv("JWT_SECRET")); len(secret) == 0 {
		log.Println("JWT_SECRET is not set. A random one is used, so everybody has to log in again after a restart.")
		secret = []byte(randomText(32))
	}
	return seedAdmin()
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

// verify gives the session of a token of the kind "access" or "refresh".
func verify(token, kind string) (session, error) {
	claims := jwt.MapClaims{}
	key := func(*jwt.Token) (any, error) { return secret, nil }
	if _, err := jwt.ParseWithClaims(token, claims, key, jwt.WithValidMethods([]string{"HS256"})); err != nil || claims["type"] != kind {
		return session{}, api.Errorf(401, invalidToken)
	}
	id, _ := strconv.ParseInt(fmt.Sprint(claims["sub"]), 10, 64) // else 0, which no account has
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

// save stores the session with this refresh token; without one it ends.
func (s session) save(refreshToken string) error {
	sessions := sessionsOf(s.user)
	delete(sessions, s.id)
	if refreshToken != "" {
		var others []string
		for id := range sessions {
			others = append(others, id)
		}
		sort.Strings(others) // an id begins with its time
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
	user, err := findByEmail(given["email"]) // the password may have changed during its check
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

// forgotPassword answers first, so that neither its words nor its time tell whether the address is known.
func forgotPassword(given map[string]string) (any, error) {
	if os.Getenv("SMTP_HOST") == "" {
		return nil, api.Errorf(409, "This service sends no mail. Ask an administrator for a new password")
	}
	go func() {
		if err := offerReset(given["email"]); err != nil {
			log.Println("No reset link was sent:", err)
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

