// Package config provides the server's settings.
package config

import "os"

// DatabaseNamingConvention is the naming convention for database columns.
const DatabaseNamingConvention = "<%database.naming%>"

// Get returns a setting from the environment or from .env.
func Get(name, fallback string) string {
	if value := os.Getenv(name); value != "" {
		return value
	}
	return fallback
}

