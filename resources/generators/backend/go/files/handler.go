package handlers

import (
	"github.com/gin-gonic/gin"

	"<%app.goModule%>/internal/api"
	"<%app.goModule%>/internal/models"
)

// Register<%entity.goName%>Routes adds the routes for /api/<%entity.route%>.
func Register<%entity.goName%>Routes(group *gin.RouterGroup) {
	model := models.<%entity.exportedName%>

	group.GET("", api.Handle(200, func(c *gin.Context) (any, error) {
		return model.List(c)
	}))

	group.GET("/:id", api.Handle(200, func(c *gin.Context) (any, error) {
		id, err := api.ID(c)
		if err != nil {
			return nil, err
		}
		return model.Get(id)
	}))

	group.POST("", api.Handle(201, func(c *gin.Context) (any, error) {
		values, err := model.Fields.Read(c, false)
		if err != nil {
			return nil, err
		}
		return model.Create(values)
	}))

	group.PUT("/:id", api.Handle(200, func(c *gin.Context) (any, error) {
		id, err := api.ID(c)
		if err != nil {
			return nil, err
		}
		values, err := model.Fields.Read(c, true)
		if err != nil {
			return nil, err
		}
		return model.Update(id, values)
	}))

	group.DELETE("/:id", api.Handle(200, func(c *gin.Context) (any, error) {
		id, err := api.ID(c)
		if err != nil {
			return nil, err
		}
		return nil, model.Delete(id)
	}))
}

