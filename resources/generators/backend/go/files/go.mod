module <%app.goModule%>

go 1.21

require (
    github.com/gin-contrib/cors v1.7.3
    github.com/gin-gonic/gin v1.10.1
    github.com/joho/godotenv v1.5.1
%% if database.sqlite
    github.com/mattn/go-sqlite3 v1.14.55
%% elif database.mysql
    github.com/go-sql-driver/mysql v1.9.3
%% elif database.postgres
    github.com/lib/pq v1.12.3
%% else
    go.mongodb.org/mongo-driver v1.17.10
%% end
%% if app.hasSwagger
    github.com/swaggo/files v1.0.1
    github.com/swaggo/gin-swagger v1.6.0
    github.com/swaggo/swag v1.16.6
%% end
%% if app.hasLogins
    github.com/golang-jwt/jwt/v5 v5.4.0
%% end
    golang.org/x/crypto v0.33.0
    golang.org/x/net v0.35.0
)

