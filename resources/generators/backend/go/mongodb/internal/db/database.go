// Package db connects to the database.
package db

import (
	"context"
	"log"
	"strings"
	"time"

	"go.mongodb.org/mongo-driver/bson"
	"go.mongodb.org/mongo-driver/mongo"
	"go.mongodb.org/mongo-driver/mongo/options"

	"<%app.goModule%>/internal/config"
)

var (
	Client *mongo.Client
	DB     *mongo.Database
)

func InitDB() error {
	address, err := parseAddress(config.Get("MONGODB_URI", "mongodb://localhost:27017"))
	if err != nil {
		return err
	}
	limit, cancel := context.WithTimeout(context.Background(), 10*time.Second)
	defer cancel()
	settings := options.Client().SetServerSelectionTimeout(5 * time.Second).ApplyURI(address.String())
	if Client, err = mongo.Connect(limit, settings); err != nil {
		return err
	}
	if err = Client.Ping(limit, nil); err != nil {
		return err
	}
	name := strings.TrimPrefix(address.Path, "/")
	if name == "" {
		name = config.Get("DB_NAME", "myapp")
	}
	DB = Client.Database(name)
	log.Println("MongoDB connected successfully")
	return nil
}

func GetDB() *mongo.Database { return DB }

func GetCollection(name string) *mongo.Collection { return DB.Collection(name) }

// NextID gives an id that no document of the collection has ever had.
func NextID(collection string) (int64, error) {
	var counter struct{ Last int64 }
	err := GetCollection("id.counters").FindOneAndUpdate(context.Background(), bson.M{"_id": collection},
		bson.M{"$inc": bson.M{"last": 1}}, options.FindOneAndUpdate().SetUpsert(true).SetReturnDocument(options.After)).Decode(&counter)
	return counter.Last, err
}

