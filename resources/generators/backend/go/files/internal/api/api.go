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
	"unicode/utf8"

	"github.com/gin-gonic/gin"
)

const maxBodyBytes = 10 << 20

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

// Handle responds with the data that handler returns, or with its error.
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

