import type { Area } from '../core/area';
import { seedCompany, seedDemo, seedLarge } from './inventory/seeds';

export const inventoryArea: Area = { plainTextErrors: true, seedCompany, seedDemo, seedLarge };
