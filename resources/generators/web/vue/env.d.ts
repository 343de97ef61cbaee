%% include shared/vite-env.d.ts

%% include vue-module.inc
