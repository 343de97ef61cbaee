%% if app.hasLogins
from fastapi import APIRouter, Depends

from app.auth.dependencies import authenticate
from app.responses import ErrorResponse
from app.routes.auth import router as auth_router
from app.routes.users import router as users_router
%% else
from fastapi import APIRouter

from app.responses import ErrorResponse
%% end
%% for route in routes
from app.routes.<%route.file%> import router as <%route.file%>_router
%% end

router = APIRouter(responses={"default": {"model": ErrorResponse, "description": "Error"}})
%% if app.hasLogins
router.include_router(auth_router, prefix="/auth", tags=["Logins"])
router.include_router(users_router, prefix="/users", tags=["Logins"])
%% end
%% for route in routes
%% if app.hasLogins
router.include_router(<%route.file%>_router, prefix="/<%route.path%>", tags=["<%route.name%>"], dependencies=[Depends(authenticate)])
%% else
router.include_router(<%route.file%>_router, prefix="/<%route.path%>", tags=["<%route.name%>"])
%% end
%% end

