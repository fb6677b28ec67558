export * from './documents/files';
export * from './documents/registry';
export * from './documents/requisites';
export * from './documents/templates';
