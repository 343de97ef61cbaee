// Package store reads and writes records.
package store

import (
	"encoding/json"
	"slices"
	"strconv"
	"strings"
	"time"

	"<%app.goModule%>/internal/api"
)

// Kind is the type of a field. The field's values are nil or have the Go type shown here.
type Kind int

const (
	Text      Kind = iota // string
	Number                // float64
	Boolean               // bool
	Date                  // time.Time
	Reference             // int64
	List                  // []int64
)

// DateLayout is the format of dates in responses. If a date is in UTC, a "Z" is appended.
const DateLayout = "2006-01-02T15:04:05"

// withoutZone is the location of dates that were sent without a time zone. All others are in UTC.
var withoutZone = time.FixedZone("", 0)

type Field struct {
	Key      string // the name in JSON
	Kind     Kind
	Column   string
	Required bool
	Target   string // the table that a reference or list refers to
	Table    string // the table with the items of a list

	// Some lists aren't stored. They contain all records in Target whose column OtherSide refers to this record. If
	// KeepsItems is true, that column is required, so updates can't remove items from the list.
	OtherSide  string
	KeepsItems bool
}

type Fields []Field

var empty = map[Kind]any{Text: "", Number: 0.0, Boolean: false}

// MayBeNull reports whether the field can be null in a record. If a required field is added later, older records get an
// empty value. Dates and references have no empty value, so they're null.
func (f *Field) MayBeNull() bool {
	return f.Kind != List && (!f.Required || empty[f.Kind] == nil)
}

// Use is a column that refers to records of a model.
type Use struct {
	Name, Table, Column string
	Owner               string // the column with the id of the referring record
}

type Model struct {
	Name, Table string
	Fields      Fields
	UsedBy      []Use

	all Fields // including id, createdAt, and updatedAt
}

func New(model Model) *Model {
%% if database.isSql
	id, created, updated := "id", "created_at", "updated_at"
%% else
	id, created, updated := "_id", "createdAt", "updatedAt"
%% end
	model.all = append(Fields{{Key: "id", Kind: Reference, Column: id}}, model.Fields...)
	model.all = append(model.all, Field{Key: "createdAt", Kind: Date, Column: created}, Field{Key: "updatedAt", Kind: Date, Column: updated})
	return &model
}

// Values maps the keys of fields to their new values.
type Values map[string]any

type Record struct {
	model  *Model
	values []any // in the order of model.all
}

type Records []Record

func (m *Model) Get(id int64) (Record, error) {
	records, err := m.FindAll("id", id)
	if err != nil {
		return Record{}, err
	}
	if len(records) == 0 {
		return Record{}, api.Errorf(404, "%s %d not found", m.Name, id)
	}
	return records[0], nil
}

func (m *Model) index(key string) int {
	for index := range m.all {
		if m.all[index].Key == key {
			return index
		}
	}
	panic(m.Name + " has no field " + key)
}

func (m *Model) record(values Values) Record {
	record := Record{m, make([]any, len(m.all))}
	for index, field := range m.all {
		record.values[index] = values[field.Key]
	}
	return record
}

func (m *Model) inUse(id int64, use Use, user int64) error {
	return api.Errorf(409, "%s %d can't be deleted: %s %d refers to it", m.Name, id, use.Name, user)
}

// checkReferences returns an error if the values refer to a record that doesn't exist.
func (m *Model) checkReferences(values Values) error {
	for _, field := range m.Fields {
		ids, _ := values[field.Key].([]int64)
		if id, isReference := values[field.Key].(int64); isReference {
			ids = []int64{id}
		}
		for _, id := range ids {
			if found, err := exists(field.Target, id); err != nil {
				return err
			} else if !found {
				return api.Errorf(400, "%s refers to record %d, which doesn't exist", field.Key, id)
			}
		}
	}
	return nil
}

// sharesLists reports whether the values include a list that is stored in other records.
func (m *Model) sharesLists(values Values) bool {
	for _, field := range m.Fields {
		if _, isGiven := values[field.Key]; isGiven && field.OtherSide != "" {
			return true
		}
	}
	return false
}

// FormatDate returns a date as it is in responses.
func FormatDate(date time.Time) string {
	if date.Location() == time.UTC {
		return date.Format(DateLayout + "Z")
	}
	return date.Format(DateLayout)
}

// utcDates returns the keys of dates in UTC, separated by commas. They're stored with the record, because databases don't
// store time zones. For a new record, before is nil.
func (m *Model) utcDates(values Values, before *Record) string {
	var keys []string
	for _, field := range m.Fields {
		value, isGiven := values[field.Key]
		if !isGiven && before != nil {
			value = before.Value(field.Key)
		}
		if date, isDate := value.(time.Time); isDate && date.Location() == time.UTC {
			keys = append(keys, field.Key)
		}
	}
	return strings.Join(keys, ",")
}

// setZones sets the time zones of the dates in a stored record. Timestamps are always in UTC.
func (r Record) setZones(utcDates string) {
	keys := append(strings.Split(utcDates, ","), "createdAt", "updatedAt")
	for index, field := range r.model.all {
		if date, isDate := r.values[index].(time.Time); isDate && slices.Contains(keys, field.Key) {
			r.values[index] = date.UTC()
		} else if isDate {
			r.values[index] = date.In(withoutZone)
		}
	}
}

func now() time.Time { return time.Now().UTC().Truncate(time.Second) }

func (r Record) ID() int64 { return r.values[0].(int64) }

func (r Record) Value(key string) any { return r.values[r.model.index(key)] }

// Text returns an empty string if the field has no value.
func (r Record) Text(key string) string {
	text, _ := r.Value(key).(string)
	return text
}

func (r Record) AppendJSON(text []byte) []byte {
	separator := byte('{')
	for index, value := range r.values {
		field := &r.model.all[index]
		text = append(append(append(text, separator, '"'), field.Key...), '"', ':')
		separator = ','
		switch value := value.(type) {
		case int64:
			text = strconv.AppendInt(text, value, 10)
		case time.Time:
			text = append(append(append(text, '"'), FormatDate(value)...), '"')
		default:
			encoded, err := json.Marshal(value)
			if err != nil { // an infinite number, stored by another program
				encoded = []byte("null")
			}
			if field.Kind == List && string(encoded) == "null" {
				encoded = []byte("[]")
			}
			text = append(text, encoded...)
		}
	}
	return append(text, '}')
}

func (records Records) ids() []int64 {
	ids := make([]int64, len(records))
	for index, record := range records {
		ids[index] = record.ID()
	}
	return ids
}

func (records Records) AppendJSON(text []byte) []byte {
	text = append(text, '[')
	for index, record := range records {
		if index > 0 {
			text = append(text, ',')
		}
		text = record.AppendJSON(text)
	}
	return append(text, ']')
}

