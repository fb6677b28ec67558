import type { ComponentType } from 'react';
import { type ModuleRouteKey, moduleRoutes } from './moduleRoutes';
import { UnbuiltModuleScreen } from './UnbuiltModuleScreen';

/** The screens of the modules, each loaded when it is first opened. */
const built: Partial<Record<ModuleRouteKey, ComponentType>> = {};

export const moduleScreenByKey = Object.fromEntries(
  moduleRoutes.map(({ key }) => [key, built[key] ?? UnbuiltModuleScreen]),
) as Record<ModuleRouteKey, ComponentType>;
