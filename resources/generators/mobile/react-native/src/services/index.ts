export * from './AppService';

