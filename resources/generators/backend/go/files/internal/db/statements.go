package db

import (
	"context"
	"database/sql"
	_ "embed"
%% if database.sqlite
	"fmt"
%% end
	"regexp"
%% if database.postgres
	"strconv"
%% end
	"strings"
%% if database.sqlite
	"time"
%% end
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
%% if database.sqlite
			err = renewColumn(connection, statement)
%% else
			err = nil
%% end
		}
%% end
		if err != nil {
			return err
		}
	}
	return nil
}
%% if database.sqlite

// renewColumn replaces a column if its field has become a reference, or no longer is one. The old column gets another
// name. The same goes for a number that has become text, because SQLite would turn "007" into 7 there. All other changes
// work without this, because SQLite columns accept any type.
func renewColumn(connection *sql.Conn, addition string) error {
	names := regexp.MustCompile(`ALTER TABLE "(.+?)" ADD COLUMN "(.+?)"`).FindStringSubmatch(addition)
	if names == nil {
		return nil
	}
	table, column := names[1], names[2]
	var target string // empty if the column doesn't contain references
	var isNowText bool
	columnInfo := `SELECT IFNULL((SELECT "table" FROM pragma_foreign_key_list(?1) WHERE "from" = ?2), ''), type = 'REAL' AND ?3 FROM pragma_table_info(?1) WHERE name = ?2`
	err := connection.QueryRowContext(context.Background(), columnInfo, table, column, strings.Contains(addition, " TEXT")).Scan(&target, &isNowText)
	if err != nil || (target != "") == strings.Contains(addition, " REFERENCES ") && !isNowText {
		return err
	}
	older := fmt.Sprintf("%s_until_%d", column, time.Now().Unix())
	change := fmt.Sprintf(`ALTER TABLE "%s" RENAME COLUMN "%s" TO "%s"; %s`, table, column, older, addition)
	if isNowText { // whole numbers are copied without ".0"
		change += fmt.Sprintf(`; UPDATE "%s" SET "%s" = IIF("%[3]s" = CAST("%[3]s" AS INTEGER), CAST("%[3]s" AS INTEGER), "%[3]s")`, table, column, older)
	}
	if _, err = connection.ExecContext(context.Background(), change); err != nil || target == "" {
		return err
	}
	return fillWithNames(connection, table, column, older, target)
}

// fillWithNames fills a text column with the names of the records that the older column refers to.
func fillWithNames(connection *sql.Conn, table, column, older, target string) error {
	var name string
	texts := `SELECT name FROM pragma_table_info(?) WHERE type = 'TEXT' AND name NOT IN ('created_at', 'updated_at') ORDER BY name = 'username' DESC, cid`
	err := connection.QueryRowContext(context.Background(), texts, target).Scan(&name)
	if err == sql.ErrNoRows {
		return nil
	}
	if err == nil {
		named := fmt.Sprintf(`SELECT t."%s" FROM "%s" t WHERE t."id" = "%s"."%s"`, name, target, table, older)
		change := fmt.Sprintf(`UPDATE "%s" SET "%s" = (%s) WHERE "%s" IS NOT NULL`, table, column, named, older)
		_, err = connection.ExecContext(context.Background(), change)
	}
	return err
}
%% end

