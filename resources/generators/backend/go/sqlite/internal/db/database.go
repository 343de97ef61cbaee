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
	if DB, err = sql.Open("sqlite3", path+"?_foreign_keys=on"); err != nil {
		return err
	}
	DB.SetMaxOpenConns(1) // a second writer would find the file locked
	if err = createTables(); err != nil {
		return err
	}
	log.Println("Database initialized successfully")
	return nil
}

func GetDB() *sql.DB { return DB }

// IsReferenceGuard tells whether a record stays because another one refers to it.
func IsReferenceGuard(err error) bool {
	return err != nil && err.Error() == "FOREIGN KEY constraint failed"
}

