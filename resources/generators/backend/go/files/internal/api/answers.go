// Package api gives all requests and answers one shape.
package api

import (
	"encoding/json"
	"errors"
	"fmt"
	"io"
	"log"
	"net/http"
	"strconv"
	"unicode/utf8"

	"github.com/gin-gonic/gin"
)

const maxBodyBytes = 10 << 20

// Error is a failure that the client is told about.
type Error struct {
	Status  int
	Message string
}

func (e *Error) Error() string { return e.Message }

func Errorf(status int, format string, values ...any) error {
	return &Error{status, fmt.Sprintf(format, values...)}
}

// Appender is data that writes its own JSON.
type Appender interface {
	AppendJSON(text []byte) []byte
}

// Handle answers with the data of a handler and this status, or with its error.
func Handle(status int, handler func(c *gin.Context) (any, error)) gin.HandlerFunc {
	return func(c *gin.Context) {
		data, err := handler(c)
		if err != nil {
			Fail(c, err)
		} else if own, ok := data.(Appender); ok {
			text := own.AppendJSON(append(make([]byte, 0, 1024), `{"success":true,"data":`...))
			c.Data(status, "application/json; charset=utf-8", append(text, '}'))
		} else {
			c.JSON(status, gin.H{"success": true, "data": data})
		}
	}
}

// Fail ends a request. What isn't an Error goes to the log alone.
func Fail(c *gin.Context, err error) {
	known := &Error{500, "The service could not complete the request"}
	if !errors.As(err, &known) {
		log.Println(c.Request.Method, c.FullPath(), err)
	}
	c.AbortWithStatusJSON(known.Status, gin.H{"success": false, "error": known.Message, "message": known.Message})
}

// ID is the id in the address of a request.
func ID(c *gin.Context) (int64, error) {
	id, err := strconv.ParseUint(c.Param("id"), 10, 63)
	if err != nil {
		return 0, Errorf(400, "The id must be a number")
	}
	return int64(id), nil
}

// Body is the JSON object that a request carries.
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

