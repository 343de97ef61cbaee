package main

import (
	"errors"
	"fmt"
	"io/fs"
	"net"
	"net/http"
	"os"
	"syscall"
	"time"

	"github.com/gin-contrib/cors"
	"github.com/gin-gonic/gin"
	"github.com/joho/godotenv"
%% if app.hasSwagger
	swaggerFiles "github.com/swaggo/files"
	ginSwagger "github.com/swaggo/gin-swagger"
%% end

%% if app.hasSwagger
	_ "<%app.goModule%>/docs"
%% end
%% if app.hasLogins
	"<%app.goModule%>/internal/auth"
%% end
	"<%app.goModule%>/internal/config"
	"<%app.goModule%>/internal/db"
	"<%app.goModule%>/internal/router"
)

var allowedOrigins = []string{
%% for origin in backend.origins
	"<%origin%>",
%% end
}

func main() {
	fmt.Fprintln(os.Stderr, "The server couldn't start:", run())
	os.Exit(1)
}

func run() error {
	if err := godotenv.Load(); err != nil && !errors.Is(err, fs.ErrNotExist) {
		return errors.New(".env can't be read") // godotenv's message could contain secrets from the file
	}
	if err := db.InitDB(); err != nil {
		return err
	}
%% if app.hasLogins
	if err := auth.Init(); err != nil {
		return err
	}
%% end

	gin.SetMode(config.Get("GIN_MODE", gin.ReleaseMode))
	engine := gin.New()
	engine.Use(gin.Recovery(), cors.New(cors.Config{
		AllowOrigins: allowedOrigins,
		AllowMethods: []string{"GET", "POST", "PUT", "DELETE"},
		AllowHeaders: []string{"Authorization", "Content-Type"},
	}))
	router.Setup(engine)
%% if app.hasSwagger
	engine.GET("/swagger/*any", ginSwagger.WrapHandler(swaggerFiles.Handler))
%% end
	return serve(&http.Server{Handler: withHead(engine), ReadHeaderTimeout: time.Minute})
}

// withHead handles HEAD requests like GET requests. net/http leaves out the response body.
func withHead(handler http.Handler) http.HandlerFunc {
	return func(w http.ResponseWriter, r *http.Request) {
		if r.Method == http.MethodHead {
			r = r.Clone(r.Context())
			r.Method = http.MethodGet
		}
		handler.ServeHTTP(w, r)
	}
}

func serve(server *http.Server) error {
	port := config.Get("PORT", "<%backend.port%>")
	listener, err := net.Listen("tcp", net.JoinHostPort(config.Get("HOST", "127.0.0.1"), port))
	if errors.Is(err, syscall.EADDRINUSE) {
		return fmt.Errorf("%w. Choose another PORT in .env", err)
	}
	if err != nil {
		return err
	}
	if os.Getenv("HOST") == "" {
		// "localhost" can mean 127.0.0.1 or ::1, so listen on both. Some computers don't have IPv6.
		if ipv6, err := net.Listen("tcp", "[::1]:"+port); err == nil {
			go server.Serve(ipv6)
		}
	}
	fmt.Println("Server running on http://localhost:" + port)
	return server.Serve(listener)
}

