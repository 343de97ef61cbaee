// Export all types
%% for entity in entities
export * from './<%entity.file%>';
%% end

