// Package api defines the format of requests and responses.
package api

import (
	"encoding/json"
	"errors"
	"fmt"
	"io"
	"log"
	"net/http"
	"strconv"
	"strings"
	"unicode/utf8"

	"github.com/gin-gonic/gin"
)

const (
	maxBodyBytes = 10 << 20
	maxPage      = 1_000_000

	// MaxLimit is the largest number of records on a page.
	MaxLimit = 1000
)

// Error is an error whose message is sent to the client.
type Error struct {
	Status  int
	Message string
}

func (e *Error) Error() string { return e.Message }

func Errorf(status int, format string, values ...any) error {
	return &Error{status, fmt.Sprintf(format, values...)}
}

// Appender is implemented by types that serialize themselves to JSON.
type Appender interface {
	AppendJSON(text []byte) []byte
}

// Handle responds with the data that handler returns, or with its error. If the data is a page of a list, handler also
// sets "total".
func Handle(status int, handler func(c *gin.Context) (any, error)) gin.HandlerFunc {
	return func(c *gin.Context) {
		data, err := handler(c)
		total, isPage := c.Get("total")
		if err != nil {
			Fail(c, err)
		} else if own, ok := data.(Appender); ok {
			text := own.AppendJSON(append(make([]byte, 0, 1024), `{"success":true,"data":`...))
			if isPage {
				text = fmt.Appendf(text, `,"total":%d`, total)
			}
			c.Data(status, "application/json; charset=utf-8", append(text, '}'))
		} else if isPage {
			c.JSON(status, gin.H{"success": true, "data": data, "total": total})
		} else {
			c.JSON(status, gin.H{"success": true, "data": data})
		}
	}
}

// Fail ends a request with an error response. The details of unexpected errors are only logged.
func Fail(c *gin.Context, err error) {
	known := &Error{500, "The server couldn't complete the request"}
	if !errors.As(err, &known) {
		log.Println(c.Request.Method, c.FullPath(), err)
	}
	c.AbortWithStatusJSON(known.Status, gin.H{"success": false, "error": known.Message, "message": known.Message})
}

// ID returns the id in the request's path.
func ID(c *gin.Context) (int64, error) {
	id, err := strconv.ParseUint(c.Param("id"), 10, 63)
	if err != nil {
		return 0, Errorf(400, "The id must be a number")
	}
	return int64(id), nil
}

// Selection is what a request wants from a list: the records with these ids, or a page. If both are empty, it wants all
// records.
type Selection struct {
	IDs         []int64
	Limit, Skip int64
}

// ReadSelection returns the selection in the request's query.
func ReadSelection(c *gin.Context) (selection Selection, err error) {
	if text, isGiven := c.GetQuery("ids"); isGiven {
		for _, part := range strings.Split(text, ",") {
			id, err := strconv.ParseUint(part, 10, 63)
			if err != nil || len(selection.IDs) == MaxLimit {
				return selection, Errorf(400, "ids must be up to %d numbers, such as 3,7,9", MaxLimit)
			}
			selection.IDs = append(selection.IDs, int64(id))
		}
	} else if _, isGiven := c.GetQuery("limit"); isGiven {
		page := int64(1)
		if selection.Limit, err = count(c, "limit", MaxLimit); err == nil && c.Query("page") != "" {
			page, err = count(c, "page", maxPage)
		}
		selection.Skip = (page - 1) * selection.Limit
	}
	return selection, err
}

func count(c *gin.Context, key string, maximum int64) (int64, error) {
	number, err := strconv.ParseInt(c.Query(key), 10, 64)
	if err != nil || number < 1 || number > maximum {
		return 0, Errorf(400, "%s must be a number from 1 to %d", key, maximum)
	}
	return number, nil
}

// Body returns the JSON object in the request's body.
func Body(c *gin.Context) (map[string]any, error) {
	text, err := io.ReadAll(http.MaxBytesReader(c.Writer, c.Request.Body, maxBodyBytes))
	if err != nil {
		return nil, Errorf(413, "The body is too large")
	}
	var body map[string]any
	if !utf8.Valid(text) || json.Unmarshal(text, &body) != nil || body == nil {
		return nil, Errorf(400, "The body must be a JSON object in UTF-8")
	}
	return body, nil
}

