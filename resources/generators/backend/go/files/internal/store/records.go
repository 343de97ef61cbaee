package store

// To prevent SQL injection, the names in SQL statements come from the models, and values are always parameters.

import (
	"database/sql"
	"slices"
	"sort"
	"strings"
	"time"

	"github.com/gin-gonic/gin"

	"<%app.goModule%>/internal/api"
	"<%app.goModule%>/internal/db"
)

// List returns the records that the request's query selects, or all. A page has the newest records first. For a page, List
// also sets "total", the number of all records.
func (m *Model) List(c *gin.Context) (Records, error) {
	selection, err := api.ReadSelection(c)
	if err != nil {
		return nil, err
	}
	if selection.IDs != nil {
		condition, ids := among(selection.IDs)
		return m.read(` WHERE "id"`+condition, ids...)
	}
	if selection.Limit == 0 {
		return m.read("")
	}
	var total int64
	err = db.Each(`SELECT COUNT(*) FROM `+quoted(m.Table), nil, func(rows *sql.Rows) error { return rows.Scan(&total) })
	if err != nil {
		return nil, err
	}
	c.Set("total", total)
	page := `SELECT "id" FROM ` + quoted(m.Table) + ` ORDER BY "id" DESC LIMIT ? OFFSET ?`
	records, err := m.read(` WHERE "id" IN (SELECT "id" FROM (`+page+`) AS page)`, selection.Limit, selection.Skip) // MySQL needs both levels
	slices.Reverse(records)
	return records, err
}

// among returns the condition that a column contains one of these ids, and its parameters.
func among(ids []int64) (string, []any) {
	parameters := make([]any, len(ids))
	for index, id := range ids {
		parameters[index] = id
	}
	return ` IN (?` + strings.Repeat(", ?", len(ids)-1) + `)`, parameters
}

// FindAll returns all records that have this value in the field.
func (m *Model) FindAll(key string, value any) (Records, error) {
	return m.read(` WHERE `+quoted(m.all[m.index(key)].Column)+` = ?`, value)
}

func (m *Model) Create(values Values) (Record, error) {
	isShared := m.sharesLists(values)
	if isShared {
		if err := m.checkReferences(values); err != nil {
			return Record{}, err
		}
	}
	values["createdAt"] = now()
	values["updatedAt"] = values["createdAt"]
	columns, parameters := m.row(values, nil)
	statement := `INSERT INTO ` + quoted(m.Table) + ` (` + strings.Join(columns, ", ") + `) VALUES (?` + strings.Repeat(", ?", len(columns)-1) + `)`
	insert := func(connection db.Connection) error {
		id, err := db.Insert(connection, statement, parameters...)
		if err != nil {
			return err
		}
		values["id"] = id
		return m.writeLists(connection, id, values, nil)
	}
	var err error
	if m.hasLists() {
		err = db.Transaction(insert)
	} else {
		err = insert(db.DB)
	}
	if err == nil && isShared {
		return m.Get(values["id"].(int64))
	}
	return m.record(values), m.explainMissing(err, values)
}

// Update changes only the fields that are in values.
func (m *Model) Update(id int64, values Values) (Record, error) {
	before, err := m.Get(id)
	if err != nil {
		return Record{}, err
	}
	if m.sharesLists(values) {
		if err := m.checkReferences(values); err != nil {
			return Record{}, err
		}
	}
	values["updatedAt"] = now()
	columns, parameters := m.row(values, &before)
	err = db.Transaction(func(connection db.Connection) error {
		statement := `UPDATE ` + quoted(m.Table) + ` SET ` + strings.Join(columns, " = ?, ") + ` = ? WHERE "id" = ?`
		if err := db.Exec(connection, statement, append(parameters, id)...); err != nil {
			return err
		}
		if values[previous] != nil {
			// No other request can change the lists now, because the record is locked.
			if err := m.readLists(connection, Records{before}); err != nil {
				return err
			}
		}
		return m.writeLists(connection, id, values.withCurrentLists(before), &before)
	})
	record, missing := m.Get(id) // another request may have deleted the record
	if err != nil && missing == nil {
		return Record{}, m.explainMissing(err, values)
	}
	return record, missing
}

// Delete returns an error if another record refers to this one.
func (m *Model) Delete(id int64) error {
	if _, err := m.Get(id); err != nil {
		return err
	}
	if m.delete(id) == nil {
		return nil
	}
	if err := m.explainUse(id); err != nil {
		return err
	}
	// Try again, because the referring record may have been deleted in the meantime. If that fails, too, the reference is
	// in a column that is no longer part of the model.
	err := m.delete(id)
	if db.IsReferenceGuard(err) {
		return api.Errorf(409, "%s %d can't be deleted: a record refers to it in a field that has been removed", m.Name, id)
	}
	return err
}

func (m *Model) delete(id int64) error {
	return db.Transaction(func(connection db.Connection) error {
		for _, use := range m.UsedBy {
			if use.Name != m.Name {
				continue
			}
			// MySQL can't delete a record that refers to itself.
			release := `DELETE FROM ` + quoted(use.Table)
			if use.Owner == "id" {
				release = `UPDATE ` + quoted(m.Table) + ` SET ` + quoted(use.Column) + ` = NULL`
			}
			if err := db.Exec(connection, release+` WHERE `+quoted(use.Owner)+` = ?`, id); err != nil {
				return err
			}
		}
		return db.Exec(connection, `DELETE FROM `+quoted(m.Table)+` WHERE "id" = ?`, id)
	})
}

func (m *Model) read(where string, parameters ...any) (Records, error) {
	columns := make([]string, len(m.all))
	for index, field := range m.all {
		if columns[index] = quoted(field.Column); field.Kind == List {
			columns[index] = "NULL"
		}
	}
	columns = append(columns, `"utc_dates"`)
	var records Records
	var utcDates sql.NullString
	targets := make([]any, len(columns))
	targets[len(m.all)] = &utcDates
	statement := `SELECT ` + strings.Join(columns, ", ") + ` FROM ` + quoted(m.Table) + where + ` ORDER BY "id"`
	err := db.Each(statement, parameters, func(rows *sql.Rows) error {
		values := make([]any, len(m.all))
		for index := range values {
			targets[index] = &values[index]
		}
		err := rows.Scan(targets...)
		for index := range values {
			values[index] = m.all[index].fromStore(values[index])
		}
		record := Record{m, values}
		record.setZones(utcDates.String)
		records = append(records, record)
		return err
	})
	if err == nil && len(records) > 0 {
		err = m.readLists(db.DB, records)
	}
	return records, err
}

// readLists expects records that are sorted by id.
func (m *Model) readLists(connection db.Connection, records Records) (err error) {
	for index := 0; index < len(m.all) && err == nil; index++ {
		if m.all[index].Kind == List {
			err = m.readList(connection, index, records)
		}
	}
	return err
}

func (m *Model) readList(connection db.Connection, field int, records Records) error {
	lists := map[int64][]int64{}
	condition, owners := ` BETWEEN ? AND ?`, []any{records[0].ID(), records[len(records)-1].ID()}
	if len(records) <= api.MaxLimit { // their ids may be far apart
		condition, owners = among(records.ids())
	}
	statement := `SELECT "owner_id", "item_id" FROM ` + quoted(m.all[field].Table) + ` WHERE "owner_id"` + condition + ` ORDER BY "owner_id", "position"`
	if column := quoted(m.all[field].OtherSide); m.all[field].OtherSide != "" {
		statement = `SELECT ` + column + `, "id" FROM ` + quoted(m.all[field].Target) + ` WHERE ` + column + condition + ` ORDER BY "id"`
	}
	err := db.EachIn(connection, statement, owners, func(rows *sql.Rows) error {
		var owner, item int64
		err := rows.Scan(&owner, &item)
		lists[owner] = append(lists[owner], item)
		return err
	})
	for _, record := range records {
		record.values[field] = lists[record.ID()]
	}
	return err
}

// row returns the columns to save. For a new record, before is nil.
func (m *Model) row(values Values, before *Record) (columns []string, parameters []any) {
	for _, field := range m.all {
		if value, isGiven := values[field.Key]; isGiven && field.Kind != List {
			if date, isDate := value.(time.Time); isDate {
				value = date.Format(DateLayout)
			}
			columns, parameters = append(columns, quoted(field.Column)), append(parameters, value)
		}
	}
	return append(columns, `"utc_dates"`), append(parameters, m.utcDates(values, before))
}

func (m *Model) hasLists() bool {
	for _, field := range m.Fields {
		if field.Kind == List {
			return true
		}
	}
	return false
}

// writeLists saves the lists in values. For a new record, before is nil.
func (m *Model) writeLists(connection db.Connection, id int64, values Values, before *Record) error {
	for _, field := range m.Fields {
		value, isGiven := values[field.Key]
		if field.Kind != List || !isGiven {
			continue
		}
		items, _ := value.([]int64)
		if field.OtherSide != "" {
			var known []int64
			if before != nil {
				known, _ = before.Value(field.Key).([]int64)
			}
			if err := shareItems(connection, id, field, known, items); err != nil {
				return err
			}
			continue
		}
		var err error
		if before != nil {
			err = db.Exec(connection, `DELETE FROM `+quoted(field.Table)+` WHERE "owner_id" = ?`, id)
		}
		insert := `INSERT INTO ` + quoted(field.Table) + ` ("owner_id", "position", "item_id") VALUES (?, ?, ?)`
		for position := 0; position < len(items) && err == nil; position++ {
			err = db.Exec(connection, insert, id, position, items[position])
		}
		if err != nil {
			return err
		}
	}
	return nil
}

// shareItems makes the items refer to this record. Items that are no longer in the list lose their reference.
func shareItems(connection db.Connection, id int64, field Field, known, items []int64) (err error) {
	isWanted := map[int64]bool{}
	for _, item := range known {
		isWanted[item] = false
	}
	for _, item := range items {
		isWanted[item] = true
	}
	// All requests update the items in the same order, which prevents deadlocks.
	all := append(append([]int64{}, known...), items...)
	sort.Slice(all, func(one, other int) bool { return all[one] < all[other] })
	update := `UPDATE ` + quoted(field.Target) + ` SET ` + quoted(field.OtherSide)
	for index := 0; index < len(all) && err == nil; index++ {
		if isWanted[all[index]] {
			err = db.Exec(connection, update+` = ? WHERE "id" = ?`, id, all[index])
		} else if !field.KeepsItems {
			err = db.Exec(connection, update+` = NULL WHERE "id" = ? AND `+quoted(field.OtherSide)+` = ?`, all[index], id)
		}
	}
	return err
}

// explainMissing returns a clearer error if the database rejected a reference to a missing record.
func (m *Model) explainMissing(refusal error, values Values) error {
	if refusal != nil {
		if err := m.checkReferences(values); err != nil {
			return err
		}
	}
	return refusal
}

// explainUse returns an error that names the record preventing a deletion, if any.
func (m *Model) explainUse(id int64) error {
	for _, use := range m.UsedBy {
		statement := `SELECT ` + quoted(use.Owner) + ` FROM ` + quoted(use.Table) + ` WHERE ` + quoted(use.Column) + ` = ?`
		err := db.Each(statement, []any{id}, func(rows *sql.Rows) error {
			var user int64
			if err := rows.Scan(&user); err != nil || (use.Name == m.Name && user == id) {
				return err
			}
			return m.inUse(id, use, user)
		})
		if err != nil {
			return err
		}
	}
	return nil
}

func exists(table string, id int64) (found bool, err error) {
	err = db.Each(`SELECT 1 FROM `+quoted(table)+` WHERE "id" = ?`, []any{id}, func(*sql.Rows) error {
		found = true
		return nil
	})
	return found, err
}

func quoted(name string) string { return `"` + name + `"` }

