// Package db connects to the database.
package db

import (
	"database/sql"
	"errors"
	"log"
	"net"
	"net/url"
	"strings"

	"github.com/lib/pq"

	"<%app.goModule%>/internal/config"
)

const (
	unknownDatabase = "3D000"
	deadlock        = "40P01"
	referenceGuard  = "23503"
)

var DB *sql.DB

func InitDB() error {
	address, err := parseAddress(config.Get("DATABASE_URL", "postgres://localhost:5432/<%database.prefix%>?sslmode=disable"))
	if err != nil {
		return err
	}
	address.Scheme = "postgres"
	// By default, the driver requires TLS, which databases on the same computer rarely support.
	host, options := address.Hostname(), address.Query()
	if !options.Has("sslmode") && (host == "localhost" || net.ParseIP(host).IsLoopback()) {
		options.Set("sslmode", "disable")
		address.RawQuery = options.Encode()
	}
	if DB, err = sql.Open("postgres", address.String()); err != nil {
		return err
	}
	DB.SetMaxOpenConns(10)
	DB.SetMaxIdleConns(10)
	var refusal *pq.Error
	if err = DB.Ping(); errors.As(err, &refusal) && refusal.Code == unknownDatabase {
		err = createDatabase(*address)
	}
	if err != nil {
		return err
	}
	if err = createTables(); err != nil {
		return err
	}
	log.Println("Database connected successfully")
	return nil
}

func GetDB() *sql.DB { return DB }

func isDeadlock(err error) bool { return hasCode(err, deadlock) }

// IsReferenceGuard reports whether a record can't be deleted because another record refers to it.
func IsReferenceGuard(err error) bool { return hasCode(err, referenceGuard) }

func hasCode(err error, code pq.ErrorCode) bool {
	var refusal *pq.Error
	return errors.As(err, &refusal) && refusal.Code == code
}

func createDatabase(address url.URL) error {
	name := strings.TrimPrefix(address.Path, "/")
	address.Path = "/postgres"
	server, err := sql.Open("postgres", address.String())
	if err != nil {
		return err
	}
	defer server.Close()
	_, err = server.Exec("CREATE DATABASE " + pq.QuoteIdentifier(name))
	return err
}

