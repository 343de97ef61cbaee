package db

import (
	"errors"
	"net/url"
	"regexp"
)

var addressParts = regexp.MustCompile(`^([\w+]+://)(?:([^:]*?)(?::(.*))?@)?([^@]+)$`)

// parseAddress accepts passwords with and without percent-encoding. Its errors never contain the address, which
// includes the password.
func parseAddress(text string) (*url.URL, error) {
	invalid := errors.New("<%database.setting%> must look like the one in .env.example")
	parts := addressParts.FindStringSubmatch(text)
	if parts == nil {
		return nil, invalid
	}
	address, err := url.Parse(parts[1] + parts[4])
	if err != nil {
		return nil, invalid
	}
	if parts[3] != "" {
		address.User = url.UserPassword(decoded(parts[2]), decoded(parts[3]))
	} else if parts[2] != "" {
		address.User = url.User(decoded(parts[2]))
	}
	return address, nil
}

func decoded(text string) string {
	if plain, err := url.PathUnescape(text); err == nil {
		return plain
	}
	return text
}

