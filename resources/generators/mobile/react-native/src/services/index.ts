// Export all services
export * from './AppService';

