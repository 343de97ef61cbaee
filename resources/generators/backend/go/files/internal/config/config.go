// Package config holds the settings of the service.
package config

import "os"

// DatabaseNamingConvention is how the names of columns are spelled.
const DatabaseNamingConvention = "<%database.naming%>"

// Get gives a setting of the environment or of .env.
func Get(name, fallback string) string {
	if value := os.Getenv(name); value != "" {
		return value
	}
	return fallback
}

