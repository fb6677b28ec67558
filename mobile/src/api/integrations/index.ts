export * from './integrationApi';
