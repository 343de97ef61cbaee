%% include postgres.sql

