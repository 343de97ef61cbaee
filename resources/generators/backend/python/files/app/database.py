import re

%% if database.sqlite
from sqlalchemy import create_engine, event
from sqlalchemy.engine import URL
from sqlalchemy.exc import OperationalError
from sqlalchemy.orm import Session, declarative_base
from sqlalchemy.pool import QueuePool

from app.config import DATABASE_PATH, ROOT
%% else
from sqlalchemy import create_engine
from sqlalchemy.engine import make_url
from sqlalchemy.exc import OperationalError
from sqlalchemy.orm import Session, declarative_base
from sqlalchemy.pool import NullPool

from app.config import ROOT, database_url
%% end

Base = declarative_base()  # for your own mapped classes
_engine = None


%% if database.sqlite
def open_engine():
    DATABASE_PATH.parent.mkdir(parents=True, exist_ok=True)
    DATABASE_PATH.touch(mode=0o600)
    engine = create_engine(
        URL.create("sqlite", database=str(DATABASE_PATH)),
        poolclass=QueuePool,
        connect_args={"check_same_thread": False, "timeout": 30},
        hide_parameters=True,
    )
    event.listen(engine, "connect", lambda connection, _: connection.execute("PRAGMA foreign_keys = ON"))
    return engine
%% else
def create_database(url):
%% if database.mysql
    server = create_engine(url.set(database=""), poolclass=NullPool)
%% else
    server = create_engine(url.set(database="postgres"), poolclass=NullPool, isolation_level="AUTOCOMMIT")
%% end
    with server.connect() as connection:
        connection.exec_driver_sql(f"CREATE DATABASE {server.dialect.identifier_preparer.quote_identifier(url.database)}")


def open_engine():
%% if database.mysql
    url = make_url(database_url()).set(drivername="mysql+pymysql")
%% else
    url = make_url(database_url()).set(drivername="postgresql+psycopg2")
%% end
%% if database.mysql
    # With MySQL's default isolation level, requests that save lists could block each other.
    engine = create_engine(
        url, pool_pre_ping=True, hide_parameters=True, connect_args={"connect_timeout": 10}, isolation_level="READ COMMITTED"
    )
%% else
    engine = create_engine(url, pool_pre_ping=True, hide_parameters=True, connect_args={"connect_timeout": 10})
%% end
    try:
        engine.connect().close()
    except OperationalError as refusal:
        # Some drivers don't say whether the database is missing, so try to create it. If that fails, report the first
        # error.
        try:
            create_database(url)
        except Exception:
            raise refusal from None
    return engine
%% end


%% if database.postgres
%% else
def add(connection, statement):
    """Runs a statement, and ignores the error if the column already exists."""
    try:
        connection.exec_driver_sql(statement)
    except OperationalError as refusal:
        if not re.match(r"duplicate column name|\(1060,", str(refusal.orig)):
            raise


%% end
def initialize_database():
    """Creates the database and its tables if they don't exist yet."""
    global _engine
    _engine = open_engine()
    schema = (ROOT / "app/db/schema.sql").read_text(encoding="utf-8")
    with _engine.execution_options(no_parameters=True).begin() as connection:
        for statement in re.split(r";\s*$", re.sub(r"(?m)(^|\s)--.*", "", schema), flags=re.MULTILINE):
            if statement.strip():
%% if database.postgres
                connection.exec_driver_sql(statement)
%% else
                add(connection, statement)
%% end


def get_engine():
    return _engine


def get_db():
    """Opens a session for one request. Use it as `db = Depends(get_db)`."""
    with Session(_engine) as session:
        yield session

