// Package db connects to the database.
package db

import (
	"database/sql"
	"log"
	"os"
	"path/filepath"

	_ "github.com/mattn/go-sqlite3"

	"<%app.goModule%>/internal/config"
)

var DB *sql.DB

func InitDB() (err error) {
	path := config.Get("DATABASE_PATH", "data/database.sqlite")
	if err = os.MkdirAll(filepath.Dir(path), 0755); err != nil {
		return err
	}
	if err = makePrivate(path); err != nil {
		return err
	}
	if DB, err = sql.Open("sqlite3", path+"?_foreign_keys=on"); err != nil {
		return err
	}
	DB.SetMaxOpenConns(1) // SQLite allows only one write at a time
	if err = createTables(); err != nil {
		return err
	}
	log.Println("Database initialized successfully")
	return nil
}

// makePrivate creates the database file if it doesn't exist yet, and keeps other users of this computer from reading it.
func makePrivate(path string) error {
	file, err := os.OpenFile(path, os.O_CREATE, 0600)
	if err != nil {
		return err
	}
	defer file.Close()
	if info, err := file.Stat(); err != nil || info.Mode()&0004 == 0 {
		return err
	}
	if err = file.Chmod(0600); err != nil {
		log.Println("Other users of this computer can read the database:", err)
	}
	return nil
}

func GetDB() *sql.DB { return DB }

// IsReferenceGuard reports whether a record can't be deleted because another record refers to it.
func IsReferenceGuard(err error) bool {
	return err != nil && err.Error() == "FOREIGN KEY constraint failed"
}

