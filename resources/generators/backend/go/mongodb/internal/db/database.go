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
		name = config.Get("DB_NAME", "<%database.prefix%>")
	}
	DB = Client.Database(name)
%% for entity in entities
%% for field in entity.fields
%% if field.otherSide
	if err = prepareList("<%entity.table%>", "<%field.column%>", "<%field.targetTable%>", "<%field.otherSide.column%>"); err != nil {
		return err
	}
%% end
%% end
%% end
	log.Println("MongoDB connected successfully")
	return nil
}

func GetDB() *mongo.Database { return DB }

func GetCollection(name string) *mongo.Collection { return DB.Collection(name) }

// prepareList makes it fast to find an owner's items, and converts older lists. Owners used to refer to their items, but
// now the items refer to their owner.
func prepareList(owners, list, items, reference string) error {
	if _, err := GetCollection(items).Indexes().CreateOne(context.Background(), mongo.IndexModel{Keys: bson.M{reference: 1}}); err != nil {
		return err
	}
	found, err := GetCollection(owners).Find(context.Background(), bson.M{list: bson.M{"$ne": nil}}, options.Find().SetSort(bson.M{"_id": 1}))
	if err != nil {
		return err
	}
	var documents []bson.M
	err = found.All(context.Background(), &documents)
	for index := 0; index < len(documents) && err == nil; index++ {
		owner := documents[index]
		olderItems := bson.M{"_id": bson.M{"$in": owner[list]}, reference: bson.M{"$exists": false}}
		_, err = GetCollection(items).UpdateMany(context.Background(), olderItems, bson.M{"$set": bson.M{reference: owner["_id"]}})
	}
	return err
}

// NextID returns an id that has never been used in this collection.
func NextID(collection string) (int64, error) {
	var counter struct{ Last int64 }
	err := GetCollection("id.counters").FindOneAndUpdate(context.Background(), bson.M{"_id": collection},
		bson.M{"$inc": bson.M{"last": 1}}, options.FindOneAndUpdate().SetUpsert(true).SetReturnDocument(options.After)).Decode(&counter)
	return counter.Last, err
}

