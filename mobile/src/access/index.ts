export * from './moduleAccess';
