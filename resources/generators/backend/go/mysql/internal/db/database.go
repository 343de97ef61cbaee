// Package db connects to the database.
package db

import (
	"database/sql"
	"errors"
	"fmt"
	"log"
	"os"
	"strings"

	"github.com/go-sql-driver/mysql"

	"<%app.goModule%>/internal/config"
)

const (
	unknownDatabase = 1049
	deadlock        = 1213
	referenceGuard  = 1451
)

var DB *sql.DB

func InitDB() error {
	settings, err := readSettings()
	if err != nil {
		return err
	}
	if DB, err = sql.Open("mysql", settings.FormatDSN()); err != nil {
		return err
	}
	DB.SetMaxOpenConns(10)
	DB.SetMaxIdleConns(10)
	var refusal *mysql.MySQLError
	if err = DB.Ping(); errors.As(err, &refusal) && refusal.Number == unknownDatabase {
		err = createDatabase(*settings)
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

func hasCode(err error, code uint16) bool {
	var refusal *mysql.MySQLError
	return errors.As(err, &refusal) && refusal.Number == code
}

// readSettings reads DATABASE_URL. If it isn't set, it reads the variables that start with DB_.
func readSettings() (*mysql.Config, error) {
	if os.Getenv("DATABASE_URL") == "" {
		return mysql.ParseDSN(fmt.Sprintf("%s:%s@tcp(%s:%s)/%s?parseTime=true", config.Get("DB_USER", "root"),
			os.Getenv("DB_PASSWORD"), config.Get("DB_HOST", "localhost"), config.Get("DB_PORT", "3306"), config.Get("DB_NAME", "<%database.prefix%>")))
	}
	address, err := parseAddress(os.Getenv("DATABASE_URL"))
	if err != nil {
		return nil, err
	}
	password, _ := address.User.Password()
	return mysql.ParseDSN(fmt.Sprintf("%s:%s@tcp(%s)/%s?parseTime=true&%s", address.User.Username(), password,
		address.Host, strings.TrimPrefix(address.Path, "/"), address.Query().Encode()))
}

func createDatabase(settings mysql.Config) error {
	name := settings.DBName
	settings.DBName = ""
	server, err := sql.Open("mysql", settings.FormatDSN())
	if err != nil {
		return err
	}
	defer server.Close()
	_, err = server.Exec("CREATE DATABASE `" + strings.ReplaceAll(name, "`", "``") + "` CHARACTER SET utf8mb4")
	return err
}

