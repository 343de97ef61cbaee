%% for entity in entities
export * from './<%entity.file%>';
%% end
%% if entities
%% else
export {};
%% end
