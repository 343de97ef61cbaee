module <%app.goModule%>

go 1.21

require (
    github.com/gin-contrib/cors v1.5.0
    github.com/gin-gonic/gin v1.9.1
    github.com/joho/godotenv v1.5.1
%% if database.sqlite
    github.com/mattn/go-sqlite3 v1.14.19
%% elif database.mysql
    github.com/go-sql-driver/mysql v1.7.1
%% elif database.postgres
    github.com/lib/pq v1.10.9
%% else
    go.mongodb.org/mongo-driver v1.13.1
%% end
%% if app.hasSwagger
    github.com/swaggo/files v1.0.1
    github.com/swaggo/gin-swagger v1.6.0
    github.com/swaggo/swag v1.16.2
%% end
%% if app.hasLogins
    github.com/golang-jwt/jwt/v5 v5.2.0
    golang.org/x/crypto v0.17.0
%% end
)
