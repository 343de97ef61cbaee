package db

import (
	"context"
	"database/sql"
	_ "embed"
	"regexp"
%% if database.postgres
	"strconv"
%% end
	"strings"
)

//go:embed schema.sql
var schema string

// Connection is the database or a transaction. In the SQL for the functions below, use "?" for parameters, and put
// names in double quotes.
type Connection interface {
	Exec(statement string, parameters ...any) (sql.Result, error)
	Query(statement string, parameters ...any) (*sql.Rows, error)
	QueryRow(statement string, parameters ...any) *sql.Row
}

func Exec(connection Connection, statement string, parameters ...any) error {
	_, err := connection.Exec(inDialect(statement), parameters...)
	return err
}

// Insert returns the new row's id.
func Insert(connection Connection, statement string, parameters ...any) (id int64, err error) {
%% if database.postgres
	err = connection.QueryRow(inDialect(statement)+` RETURNING "id"`, parameters...).Scan(&id)
	return id, err
%% else
	result, err := connection.Exec(inDialect(statement), parameters...)
	if err != nil {
		return 0, err
	}
	return result.LastInsertId()
%% end
}

// Each calls read for every row, and stops if read returns an error. Don't use the database in read, because the
// connection is busy.
func Each(statement string, parameters []any, read func(rows *sql.Rows) error) error {
	return EachIn(DB, statement, parameters, read)
}

// EachIn is like Each, but can also read within a transaction.
func EachIn(connection Connection, statement string, parameters []any, read func(rows *sql.Rows) error) error {
	rows, err := connection.Query(inDialect(statement), parameters...)
	if err != nil {
		return err
	}
	defer rows.Close()
	for rows.Next() {
		if err := read(rows); err != nil {
			return err
		}
	}
	return rows.Err()
}

%% if database.sqlite
// Transaction runs work in a transaction, which is rolled back if work fails.
func Transaction(work func(connection Connection) error) error {
%% else
// Transaction runs work in a transaction, which is rolled back if work fails. After a deadlock, it's retried.
func Transaction(work func(connection Connection) error) (err error) {
	for attempt := 0; attempt < 10; attempt++ {
		if err = attemptTransaction(work); !isDeadlock(err) {
			break
		}
	}
	return err
}

func attemptTransaction(work func(connection Connection) error) error {
%% end
%% if database.mysql
	// With MySQL's default isolation level, requests that save lists could block each other.
	transaction, err := DB.BeginTx(context.Background(), &sql.TxOptions{Isolation: sql.LevelReadCommitted})
%% else
	transaction, err := DB.Begin()
%% end
	if err != nil {
		return err
	}
	defer transaction.Rollback()
	if err := work(transaction); err != nil {
		return err
	}
	return transaction.Commit()
}

func inDialect(statement string) string {
%% if database.postgres
	for number := 1; strings.Contains(statement, "?"); number++ {
		statement = strings.Replace(statement, "?", "$"+strconv.Itoa(number), 1)
	}
	return statement
%% elif database.mysql
	return strings.ReplaceAll(statement, `"`, "`")
%% else
	return statement
%% end
}

// createTables runs the statements one by one, because some drivers can't run several at once. They share a connection,
// because some of them change its settings.
func createTables() error {
	connection, err := DB.Conn(context.Background())
	if err != nil {
		return err
	}
	defer connection.Close()
%% if database.mysql
	statements := regexp.MustCompile(`(?:'[^']*'|--.*|[^;])+`).FindAllString(schema, -1)
%% else
	// Triggers and functions contain semicolons, too.
	statements := regexp.MustCompile(`(?i)(?:'[^']*'|--.*|(?s:\$\$.*?\$\$|\bBEGIN\s.*?\bEND\b)|[^;])+`).FindAllString(schema, -1)
%% end
	comment := regexp.MustCompile(`--.*`)
%% if database.postgres
%% else
	// The error messages of the database drivers if the column already exists.
	hasColumn := regexp.MustCompile(`^(Error 1060|duplicate column name)`)
%% end
	for _, statement := range statements {
		if strings.TrimSpace(comment.ReplaceAllString(statement, "")) == "" {
			continue
		}
		_, err := connection.ExecContext(context.Background(), statement)
%% if database.postgres
%% else
		if err != nil && hasColumn.MatchString(err.Error()) {
			err = nil
		}
%% end
		if err != nil {
			return err
		}
	}
	return nil
}
