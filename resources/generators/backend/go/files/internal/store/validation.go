package store

import (
	"fmt"
	"maps"
	"math"
	"slices"
	"strconv"
	"strings"
	"time"

	"github.com/gin-gonic/gin"

	"<%app.goModule%>/internal/api"
)

var dateLayouts = []string{DateLayout, time.RFC3339, "2006-01-02", "2006-01-02T15:04", "2006-01-02T15:04Z07:00", "2006-01-02T15:04:05Z0700"}

var wanted = map[Kind]string{
	Text:      "text",
	Number:    "a number",
	Boolean:   "true or false",
	Date:      "a date such as 2024-12-12",
	Reference: "the id of a record",
	List:      "an array of ids",
}

// Read returns the values of these fields from the request body. It ignores other keys.
func (fields Fields) Read(c *gin.Context, isUpdate bool) (Values, error) {
	body, err := api.Body(c)
	if err != nil {
		return nil, err
	}
	values := Values{}
	var problems []string
	for _, field := range fields {
		value, isGiven := lookUp(body, field.Key)
		if isUpdate && !isGiven {
			continue
		}
		fits := true
		if value != nil && !(field.Required && isBlank(value)) {
			value, fits = convert(field.Kind, value)
		} else if field.Required {
			problems = append(problems, field.Key+" is required")
		}
		if !fits {
			problems = append(problems, field.Key+" must be "+wanted[field.Kind])
		}
		values[field.Key] = value
	}
	if problems != nil {
		return nil, api.Errorf(400, "%s", strings.Join(problems, "; "))
	}
	if lists, isGiven := body[previous]; isGiven && isUpdate {
		values[previous] = lists
	}
	return values, nil
}

// previous is the key under which an update contains the lists as they were before the client's changes.
const previous = "$previous"

// withCurrentLists merges changed lists with the current ones, because someone else may have changed them, too. Lists
// that aren't in $previous are replaced.
func (values Values) withCurrentLists(current Record) Values {
	lists, _ := values[previous].(map[string]any)
	merged := maps.Clone(values)
	for key, list := range lists {
		before, isList := convert(List, list)
		chosen, isChanged := values[key].([]int64)
		if !isList || !isChanged {
			continue
		}
		wasIn := func(id int64) bool { return slices.Contains(before.([]int64), id) }
		now, _ := current.Value(key).([]int64)
		items := slices.DeleteFunc(slices.Clone(now), func(id int64) bool { return wasIn(id) && !slices.Contains(chosen, id) })
		for _, id := range chosen {
			if !wasIn(id) && !slices.Contains(items, id) {
				items = append(items, id)
			}
		}
		merged[key] = items
	}
	return merged
}

// lookUp is case-insensitive, like encoding/json. If a client sends back the "name" that it has read and adds a new
// "Name", the new one counts.
func lookUp(body map[string]any, key string) (value any, isGiven bool) {
	for other, candidate := range body {
		if strings.EqualFold(other, key) && (!isGiven || other != key) {
			value, isGiven = candidate, true
		}
	}
	return value, isGiven
}

func isBlank(value any) bool {
	text, isText := value.(string)
	return isText && strings.TrimSpace(text) == ""
}

// convert returns the value to store, and whether the given one fits the kind of field.
func convert(kind Kind, value any) (any, bool) {
	switch value := value.(type) {
	case string:
		if kind == Date {
			return parseDate(value)
		}
		return value, kind == Text && !strings.ContainsRune(value, 0)
	case bool:
		return value, kind == Boolean
	case float64:
		if kind == Reference {
			return int64(value), value >= 1 && value < 1<<53 && value == math.Trunc(value)
		}
		return value, kind == Number
	case []any:
		ids := make([]int64, len(value))
		for index, item := range value {
			id, fits := convert(Reference, item)
			if !fits {
				return nil, false
			}
			ids[index] = id.(int64)
		}
		return ids, kind == List
	}
	return nil, false
}

func parseDate(text string) (time.Time, bool) {
	for _, layout := range dateLayouts {
		if date, err := time.Parse(layout, strings.Replace(text, " ", "T", 1)); err == nil {
			date = date.UTC().Truncate(time.Second)
			if !strings.Contains(layout, "Z07") {
				date = date.In(withoutZone)
			}
			return date, date.Year() >= 1 && date.Year() <= 9999
		}
	}
	return time.Time{}, false
}

// fromStore converts a value from the database to the field's type, because drivers return different types.
func (f *Field) fromStore(value any) any {
	if text, isText := value.([]byte); isText {
		value = string(text)
	}
	fits := value == nil
	switch value.(type) {
	case string:
		fits = f.Kind == Text
	case int64:
		fits = f.Kind == Number || f.Kind == Reference
	case float64:
		fits = f.Kind == Number
	case bool:
		fits = f.Kind == Boolean
	case time.Time:
		fits = f.Kind == Date
	}
	if !fits {
		value = fromText(f.Kind, fmt.Sprint(value))
	}
	if value == nil && !f.MayBeNull() {
		return empty[f.Kind]
	}
	return value
}

func fromText(kind Kind, text string) any {
	switch kind {
	case Number:
		if number, err := strconv.ParseFloat(text, 64); err == nil {
			return number
		}
		return nil
	case Reference:
		if id, err := strconv.ParseInt(text, 10, 64); err == nil {
			return id
		}
		return nil
	case Boolean:
		return text != "0"
	case Date:
		if date, isDate := parseDate(text); isDate {
			return date
		}
		return nil
	}
	return text
}
