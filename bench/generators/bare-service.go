// Minimal Gin handlers for the books of examples/backend-entities.json in SQLite. service-speed.js compares services
// with them.
package main

import (
	"fmt"
	"net"
	"os"

	"github.com/gin-gonic/gin"

	"bookshelf/internal/db"
)

type book struct {
	ID        int64    `json:"id"`
	Title     string   `json:"title"`
	Author    int64    `json:"author"`
	UnitPrice *float64 `json:"unitPrice"`
	IsRead    *bool    `json:"isRead"`
	CreatedAt string   `json:"createdAt"`
	UpdatedAt string   `json:"updatedAt"`
}

func must[T any](value T, err error) T {
	if err != nil {
		panic(err)
	}
	return value
}

func main() {
	must(0, db.InitDB())
	engine := gin.New()
	engine.POST("/api/book", func(c *gin.Context) {
		var b book
		must(0, c.BindJSON(&b))
		const insert = `INSERT INTO book (title, author, created_at, updated_at) VALUES (?, ?, datetime(), datetime())`
		b.ID = must(must(db.DB.Exec(insert, b.Title, b.Author)).LastInsertId())
		c.JSON(201, gin.H{"success": true, "data": b})
	})
	engine.GET("/api/book", func(c *gin.Context) {
		books := []book{}
		for rows := must(db.DB.Query(`SELECT * FROM book`)); rows.Next(); {
			var b book
			must(0, rows.Scan(&b.ID, &b.Title, &b.Author, &b.UnitPrice, &b.IsRead, &b.CreatedAt, &b.UpdatedAt))
			books = append(books, b)
		}
		c.JSON(200, gin.H{"success": true, "data": books})
	})
	listener := must(net.Listen("tcp", "127.0.0.1:"+os.Getenv("PORT")))
	fmt.Println("running")
	must(0, engine.RunListener(listener))
}
