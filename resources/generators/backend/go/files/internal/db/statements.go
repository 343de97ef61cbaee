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

// Connection is DB or a transaction. The functions here take SQL with "?" for parameters and names in double quotes.
type Connection interface {
	Exec(statement string, parameters ...any) (sql.Result, error)
	QueryRow(statement string, parameters ...any) *sql.Row
}

func Exec(connection Connection, statement string, parameters ...any) error {
	_, err := connection.Exec(inDialect(statement), parameters...)
	return err
}

// Insert gives the id of the new row.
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

// Each calls read for every row, until it fails. read must not use the database.
func Each(statement string, parameters []any, read func(rows *sql.Rows) error) error {
	rows, err := DB.Query(inDialect(statement), parameters...)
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
// Transaction keeps all that work does with its connection, or nothing.
func Transaction(work func(connection Connection) error) error {
%% else
// Transaction keeps all that work does with its connection, or nothing. Of two that wait for each other the server ends
// one, which is done again.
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
	// Its own level makes two requests that write lists lock each other out.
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

// createTables runs the schema statement by statement, as some drivers demand, and on one connection, since a
// statement may change its settings.
func createTables() error {
	connection, err := DB.Conn(context.Background())
	if err != nil {
		return err
	}
	defer connection.Close()
%% if database.mysql
	statements := regexp.MustCompile(`(?:'[^']*'|--.*|[^;])+`).FindAllString(schema, -1)
%% else
	// The body of a trigger or function has semicolons of its own.
	statements := regexp.MustCompile(`(?i)(?:'[^']*'|--.*|(?s:\$\$.*?\$\$|\bBEGIN\s.*?\bEND\b)|[^;])+`).FindAllString(schema, -1)
%% end
	comment := regexp.MustCompile(`--.*`)
%% if database.postgres
%% else
	// How drivers refuse to add a column that is there.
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

// renewColumn: one that held references, or should, is set aside and made anew. All other types fit into any column.
func renewColumn(connection *sql.Conn, addition string) error {
	names := regexp.MustCompile(`ALTER TABLE "(.+?)" ADD COLUMN "(.+?)"`).FindStringSubmatch(addition)
	if names == nil {
		return nil
	}
	table, column := names[1], names[2]
	var target string // empty for a column without references
	references := `SELECT IFNULL(MAX("table"), '') FROM pragma_foreign_key_list(?) WHERE "from" = ?`
	err := connection.QueryRowContext(context.Background(), references, table, column).Scan(&target)
	if err != nil || (target != "") == strings.Contains(addition, " REFERENCES ") {
		return err
	}
	older := fmt.Sprintf("%s_until_%d", column, time.Now().Unix())
	change := fmt.Sprintf(`ALTER TABLE "%s" RENAME COLUMN "%s" TO "%s"; %s`, table, column, older, addition)
	if _, err = connection.ExecContext(context.Background(), change); err != nil || target == "" {
		return err
	}
	return fillWithNames(connection, table, column, older, target)
}

// fillWithNames: in place of a reference, a text begins with the name of the record that it led to.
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

