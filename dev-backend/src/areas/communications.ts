import type { Area } from '../core/area';
import { seedDemo, seedLarge } from './communications/seeds';

export const communicationsArea: Area = { seedDemo, seedLarge };
