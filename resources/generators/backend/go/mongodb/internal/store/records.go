package store

// Records are documents whose _id is a number.

import (
	"context"
	"errors"
	"sync"

	"github.com/gin-gonic/gin"
	"go.mongodb.org/mongo-driver/bson"
	"go.mongodb.org/mongo-driver/bson/primitive"
	"go.mongodb.org/mongo-driver/mongo"
	"go.mongodb.org/mongo-driver/mongo/options"

	"<%app.goModule%>/internal/api"
	"<%app.goModule%>/internal/db"
)

var (
	background = context.Background()
	reference  = Field{Kind: Reference}

	listChanges sync.Mutex
)

// List returns the records that the request's query selects, or all. A page has the newest records first. For a page, List
// also sets "total", the number of all records.
func (m *Model) List(c *gin.Context) (Records, error) {
	selection, err := api.ReadSelection(c)
	if err != nil {
		return nil, err
	}
	if selection.IDs != nil {
		return m.read(bson.M{"_id": bson.M{"$in": selection.IDs}})
	}
	if selection.Limit == 0 {
		return m.read(bson.M{})
	}
	total, err := db.GetCollection(m.Table).CountDocuments(background, bson.M{})
	if err != nil {
		return nil, err
	}
	c.Set("total", total)
	return m.read(bson.M{}, options.Find().SetSort(bson.M{"_id": -1}).SetLimit(selection.Limit).SetSkip(selection.Skip))
}

// FindAll returns all records that have this value in the field.
func (m *Model) FindAll(key string, value any) (Records, error) {
	return m.read(bson.M{m.all[m.index(key)].Column: bson.M{"$eq": value}})
}

func (m *Model) Create(values Values) (Record, error) {
	if err := m.checkReferences(values); err != nil {
		return Record{}, err
	}
	id, err := db.NextID(m.Table)
	if err != nil {
		return Record{}, err
	}
	values["id"], values["createdAt"] = id, now()
	values["updatedAt"] = values["createdAt"]
	if _, err = db.GetCollection(m.Table).InsertOne(background, m.document(values, nil)); err != nil {
		return Record{}, err
	}
	if m.sharesLists(values) {
		if err = m.shareItems(id, values); err == nil {
			return m.Get(id)
		}
	}
	return m.record(values), err
}

// Update changes only the fields that are in values.
func (m *Model) Update(id int64, values Values) (Record, error) {
	if values[previous] != nil {
		// One after the other, because nothing locks the record between reading and saving its lists.
		listChanges.Lock()
		defer listChanges.Unlock()
	}
	before, err := m.Get(id)
	if err != nil {
		return Record{}, err
	}
	values = values.withCurrentLists(before)
	if err := m.checkReferences(values); err != nil {
		return Record{}, err
	}
	values["updatedAt"] = now()
	if _, err := db.GetCollection(m.Table).UpdateOne(background, bson.M{"_id": id}, bson.M{"$set": m.document(values, &before)}); err != nil {
		return Record{}, err
	}
	if err := m.shareItems(id, values); err != nil {
		return Record{}, err
	}
	return m.Get(id)
}

// Delete returns an error if another record refers to this one.
func (m *Model) Delete(id int64) error {
	if _, err := m.Get(id); err != nil {
		return err
	}
	for _, use := range m.UsedBy {
		filter := bson.M{use.Column: id}
		if use.Table == m.Table {
			filter["_id"] = bson.M{"$ne": id}
		}
		if user, err := firstID(use.Table, filter); err != nil {
			return err
		} else if user != 0 {
			return m.inUse(id, use, user)
		}
	}
	_, err := db.GetCollection(m.Table).DeleteOne(background, bson.M{"_id": id})
	return err
}

func (m *Model) read(filter bson.M, page ...*options.FindOptions) (Records, error) {
	settings := append([]*options.FindOptions{options.Find().SetSort(bson.M{"_id": 1})}, page...) // the last ones win
	cursor, err := db.GetCollection(m.Table).Find(background, filter, settings...)
	if err != nil {
		return nil, err
	}
	var documents []bson.M
	err = cursor.All(background, &documents)
	records := make(Records, len(documents))
	for number, document := range documents {
		records[number] = Record{m, make([]any, len(m.all))}
		for index, field := range m.all {
			records[number].values[index] = m.all[index].fromBSON(document[field.Column])
		}
		utcDates, _ := document["utcDates"].(string)
		records[number].setZones(utcDates)
	}
	for index := 0; index < len(m.all) && err == nil && len(records) > 0; index++ {
		if m.all[index].OtherSide != "" {
			err = m.readSharedList(index, records)
		}
	}
	return records, err
}

// readSharedList expects records that are sorted by id.
func (m *Model) readSharedList(index int, records Records) error {
	field := m.all[index]
	filter := bson.M{field.OtherSide: bson.M{"$gte": records[0].ID(), "$lte": records[len(records)-1].ID()}}
	if len(records) <= api.MaxLimit { // their ids may be far apart
		filter = bson.M{field.OtherSide: bson.M{"$in": records.ids()}}
	}
	cursor, err := db.GetCollection(field.Target).Find(background, filter, options.Find().SetSort(bson.M{"_id": 1}))
	if err != nil {
		return err
	}
	var items []bson.M
	err = cursor.All(background, &items)
	lists := map[any][]int64{}
	for _, item := range items {
		id, _ := reference.fromBSON(item["_id"]).(int64)
		owner := reference.fromBSON(item[field.OtherSide])
		lists[owner] = append(lists[owner], id)
	}
	for _, record := range records {
		record.values[index] = lists[record.ID()]
	}
	return err
}

// shareItems makes the items of these lists refer to the record with this id.
func (m *Model) shareItems(id int64, values Values) error {
	for _, field := range m.Fields {
		value, isGiven := values[field.Key]
		if field.OtherSide == "" || !isGiven {
			continue
		}
		items := db.GetCollection(field.Target)
		if !field.KeepsItems {
			if _, err := items.UpdateMany(background, bson.M{field.OtherSide: id}, bson.M{"$set": bson.M{field.OtherSide: nil}}); err != nil {
				return err
			}
		}
		ids, _ := value.([]int64)
		if len(ids) == 0 {
			continue
		}
		if _, err := items.UpdateMany(background, bson.M{"_id": bson.M{"$in": ids}}, bson.M{"$set": bson.M{field.OtherSide: id}}); err != nil {
			return err
		}
	}
	return nil
}

// fromBSON accepts ids of any numeric type, because other programs may have stored them.
func (f *Field) fromBSON(value any) any {
	if f.Kind == List {
		items, _ := value.(bson.A)
		ids := make([]int64, len(items))
		for index, item := range items {
			ids[index], _ = reference.fromBSON(item).(int64)
		}
		return ids
	}
	switch stored := value.(type) {
	case primitive.DateTime:
		value = stored.Time().UTC()
	case int32:
		value = int64(stored)
	}
	return f.fromStore(value)
}

// document returns the fields to save. For a new record, before is nil.
func (m *Model) document(values Values, before *Record) (document bson.D) {
	for _, field := range m.all {
		if value, isGiven := values[field.Key]; isGiven && field.OtherSide == "" {
			document = append(document, bson.E{Key: field.Column, Value: value})
		}
	}
	return append(document, bson.E{Key: "utcDates", Value: m.utcDates(values, before)})
}

// firstID returns 0 if no document matches.
func firstID(collection string, filter bson.M) (int64, error) {
	var found struct {
		ID int64 `bson:"_id"`
	}
	err := db.GetCollection(collection).FindOne(background, filter, options.FindOne().SetProjection(bson.M{"_id": 1})).Decode(&found)
	if errors.Is(err, mongo.ErrNoDocuments) {
		return 0, nil
	}
	return found.ID, err
}

func exists(collection string, id int64) (bool, error) {
	found, err := firstID(collection, bson.M{"_id": id})
	return found != 0, err
}

